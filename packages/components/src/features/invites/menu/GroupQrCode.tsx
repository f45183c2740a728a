import {Platform, StyleSheet, View} from 'react-native'
import QRCode from 'react-native-qrcode-svg'
import {Spinner} from '@/ui/buttons/Spinner'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {TestId} from '@/ui/testIds/TestId'

/** QR code readers need dark on light, so the colors ignore the app's theme. */
const [dark, light] = ['#1a1a1a', '#ffffff']

/** In landscape, a phone is wide enough for the large code, but not high enough. */
const minHeightForLargeCode = 640

export function GroupQrCode({link}: {link: string}) {
  const {height, matchXs} = useContentDimensions()
  const size = Platform.OS === 'web' && !matchXs && height >= minHeightForLargeCode ? 400 : 200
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
