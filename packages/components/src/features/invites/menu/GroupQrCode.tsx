import {Platform, StyleSheet, View} from 'react-native'
import QRCode from 'react-native-qrcode-svg'
import {Spinner} from '@/ui/buttons/Spinner'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {TestId} from '@/ui/testIds/TestId'

/** Readers want dark on white, whatever the look of the app. */
const [dark, light] = ['#1a1a1a', '#ffffff']

/** A phone on its side is wide enough for the large one, and would cut it. */
const roomForLarge = 640

export function GroupQrCode({link}: {link: string}) {
  const {height, matchXs} = useContentDimensions()
  const size = Platform.OS === 'web' && !matchXs && height >= roomForLarge ? 400 : 200
  return (
    <View style={[styles.frame, {minHeight: size, minWidth: size}]} testID={TestId.QR_Modal}>
      {link ? (
        <QRCode backgroundColor={light} color={dark} size={size} value={link} />
      ) : (
        <Spinner color={dark} size="large" />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  frame: {
    alignItems: 'center',
    backgroundColor: light,
    borderRadius: 20,
    justifyContent: 'center',
    padding: 20,
  },
})
