import {type StyleProp, StyleSheet, type TextStyle} from 'react-native'
import {Addresses} from '@/config/settings'
import {textSeparator} from '@/translations/textSeparator'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {balancedLines} from '@/ui/text/balancedLines'
import {ZorviHyperlink} from '@/ui/text/ZorviHyperlink'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ReCaptchaCallout} from '../phoneVerification/ReCaptchaCallout'

type TOSCalloutProps = {
  alignCenter?: boolean
  isLoggingIn: boolean
  style?: StyleProp<TextStyle>
  variant?: 'standard' | 'with-recaptcha'
}

const terms = `${Addresses.website}/terms`
const privacy = `${Addresses.website}/privacy`

/** Links to the terms and the privacy policy. */
export function TOSCallout({
  alignCenter = true,
  isLoggingIn,
  style,
  variant = 'standard',
}: TOSCalloutProps) {
  const {t} = useTranslation()
  const nameLink = (link: string) => {
    if (link === terms) return t('login:terms')
    return link === privacy ? t('login:privacy') : link
  }
  return (
    <ZorviHyperlink linkStyle={styles.link} linkText={nameLink}>
      <ZorviTypography
        align={alignCenter ? 'center' : 'left'}
        color={NewPalette.grey[500]}
        style={[balancedLines, style]}
        textBreakStrategy="balanced"
        variant="caption-regular"
      >
        {t(isLoggingIn ? 'login:agreeWithTerms.login' : 'login:agreeWithTerms.register', {
          privacy,
          terms,
        })}
        {variant === 'with-recaptcha' && textSeparator()}
        {variant === 'with-recaptcha' && <ReCaptchaCallout />}
      </ZorviTypography>
    </ZorviHyperlink>
  )
}

const styles = StyleSheet.create({link: {color: NewPalette.grey[950], fontWeight: '500'}})
