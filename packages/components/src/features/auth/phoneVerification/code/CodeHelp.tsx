import type {ReactNode} from 'react'
import {StyleSheet, Text} from 'react-native'
import {isJapanese} from '@/translations/isJapanese'
import type {TextKey} from '@/translations/textKeys'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useAnnouncement} from '@/ui/announcements/useAnnouncement'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {lineTouchTarget} from '@/ui/look/touchTarget'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import type {CodeError} from '../usePhoneNumberCodeValidationRequest'

type CodeHelpProps = {
  align?: 'center' | 'left'
  disabled?: boolean
  error: CodeError | null
  onPress: () => void
  testID?: string
  /** Text for unknown errors, which refers to support. */
  unknownErrorKey: TextKey
}

/**
 * Ends the message with 。 in Japanese. The link follows on the same line, and Japanese has no spaces between
 * sentences.
 */
const asSentence = (message: string) =>
  isJapanese() && !/[.!?。]$/u.test(message) ? `${message}。` : message

/** Shows the error, if any, and how to get another code or help. The whole line is pressable. */
export function CodeHelp({
  align = 'left',
  disabled = false,
  error,
  onPress,
  testID,
  unknownErrorKey,
}: CodeHelpProps): ReactNode {
  useAnnouncement(error?.message ?? '')
  const textKey = () => {
    if (!error) return 'phoneVerification:codeNumberInputHelper'
    return error.isUnknown ? unknownErrorKey : 'phoneVerification:codeNumberInputError'
  }
  return (
    <FadingPressable
      disabled={disabled}
      onPress={onPress}
      role="button"
      style={lineTouchTarget}
      testID={testID}
    >
      <TranslatedMarkup
        components={{
          cta: <Text style={styles.link} />,
          text: (
            <ZorviTypography
              align={align}
              color={error ? NewPalette.error.base : NewPalette.grey[500]}
              variant="body2-regular"
            />
          ),
        }}
        i18nKey={textKey()}
        values={error ? {error: asSentence(error.message)} : undefined}
      />
    </FadingPressable>
  )
}

const styles = StyleSheet.create({link: {textDecorationLine: 'underline'}})
