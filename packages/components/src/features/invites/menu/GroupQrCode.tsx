import {StyleSheet, View} from 'react-native'
import QRCode from 'react-native-qrcode-svg'
import {Spinner} from '@/ui/buttons/Spinner'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {TestId} from '@/ui/testIds/TestId'

/** Readers want dark on white, whatever the look of the app. */
const [dark, light] = ['#1a1a1a', '#ffffff']

export function GroupQrCode({link}: {link: string}) {
  const {matchXs} = useContentDimensions()
  const size = matchXs ? 200 : 400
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
