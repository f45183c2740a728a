import {StyleSheet, Text} from 'react-native'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {lineTouchTarget} from '@/ui/look/touchTarget'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type AuthModeSwitcherProps = {isLoggingIn: boolean; onToggleMode: () => void}

export function AuthModeSwitcher({isLoggingIn, onToggleMode}: AuthModeSwitcherProps) {
  return (
    <FadingPressable
      onPress={onToggleMode}
      role="button"
      style={lineTouchTarget}
      testID={TestId.Login_ToggleModeButton}
    >
      <TranslatedMarkup
        components={{
          cta: <Text style={styles.link} />,
          text: <ZorviTypography variant="body2-regular" />,
        }}
        i18nKey={isLoggingIn ? 'login:needsAccountCta' : 'login:needsLoginCta'}
      />
    </FadingPressable>
  )
}

const styles = StyleSheet.create({link: {textDecorationLine: 'underline'}})
