/*
 * Renders the translated notice with links to Google's privacy policy and terms. The translation
 * supplies the words, and the elements passed to it supply the style and the press handling.
 */
import {Platform, type StyleProp, StyleSheet, Text, type TextStyle} from 'react-native'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {GOOGLE_RECAPTCHA_PRIVACY_LINK, GOOGLE_RECAPTCHA_TOS_LINK} from './recaptchaLinks'

/** Google's notice for forms protected by reCAPTCHA. */
export function ReCaptchaCallout({style}: {style?: StyleProp<TextStyle>}) {
  const navigation = useZorviNavigation()
  // On the web, `href` makes the text a real anchor, which can be focused and shows its target.
  // Other platforms rely on `onPress` alone.
  const link = (address: string) => (
    <Text
      {...(Platform.OS === 'web' && {href: address})}
      onPress={event => {
        // Keeps the browser from following the `href` as well, which would open the address twice.
        event.preventDefault()
        navigation.goToExternalUri(address)
      }}
      role="link"
      style={styles.link}
    />
  )
  return (
    <TranslatedMarkup
      components={{
        privacy: link(GOOGLE_RECAPTCHA_PRIVACY_LINK),
        text: (
          <ZorviTypography color={NewPalette.grey[500]} style={style} variant="caption-regular" />
        ),
        tos: link(GOOGLE_RECAPTCHA_TOS_LINK),
      }}
      i18nKey="phoneVerification:recaptchaCallout"
    />
  )
}

const styles = StyleSheet.create({link: {color: NewPalette.grey[950], fontWeight: '500'}})
