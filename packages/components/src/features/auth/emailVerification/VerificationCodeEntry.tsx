import Mail from 'lucide-react-native/icons/mail'
import {type ReactNode, useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import type {TextKey} from '@/translations/textKeys'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {isCode, readCode} from './useEmailVerification'

type VerificationCodeEntryProps = {
  code: string
  /** The current sign-in address, which stays valid until the new one is verified. */
  currentEmail?: string
  email: string
  errorKey?: TextKey
  onChangeCode: (code: string) => void
  onStartOver: () => void
  onSubmit: (code: string) => void
  /** Called when the field loses focus with an invalid code. */
  onWrongCode: () => void
}

/** Field for the emailed code, with hints for users who can't find the email. */
export function VerificationCodeEntry({
  code,
  currentEmail,
  email,
  errorKey,
  onChangeCode,
  onStartOver,
  onSubmit,
  onWrongCode,
}: VerificationCodeEntryProps) {
  const logger = useLoggingService()
  const {t} = useTranslation()
  useEffect(() => void WarmUpFunction('signInLinkFromCode', logger), [logger])

  const submit = () => {
    if (isCode(code)) onSubmit(readCode(code))
    // On phones, the button doesn't take the focus from the field.
    else onWrongCode()
  }
  const leave = () => {
    onChangeCode(readCode(code))
    if (readCode(code) && !isCode(code)) onWrongCode()
  }

  return (
    <>
      <Mail color={NewPalette.secondary.base} size={64} />
      <ZorviTypography align="center">{t('emailVerification:enterCode')}</ZorviTypography>
      {currentEmail && (
        <ZorviTypography align="center">
          {t('emailVerification:formerLogin', {email: currentEmail})}
        </ZorviTypography>
      )}
      <View style={styles.wide}>
        <NewZorviTextInput
          autoComplete="one-time-code"
          autoFocus
          error={errorKey && t(errorKey)}
          keyboardType="number-pad"
          label={t('emailVerification:codeLabel')}
          onBlur={leave}
          onChangeText={onChangeCode}
          onSubmitEditing={submit}
          placeholder={t('emailVerification:codePlaceholder')}
          value={code}
        />
      </View>
      <NewZorviButton disabled={!code} label={t('shared:next')} onPress={submit} width="100%" />
      <View style={styles.wide}>
        <Hint>{t('emailVerification:notThere')}</Hint>
        <Hint>
          <TranslatedMarkup
            components={{strong: <Hint isBold />}}
            i18nKey="emailVerification:checkEmail"
            values={{email}}
          />
        </Hint>
        <Hint>{t('emailVerification:searchInbox')}</Hint>
        <Hint>{t('emailVerification:wait')}</Hint>
        <Hint>
          <TranslatedMarkup
            components={{
              cta: (
                <ZorviTypography
                  color={NewPalette.secondary.base}
                  onPress={onStartOver}
                  variant="caption-medium"
                />
              ),
            }}
            i18nKey="emailVerification:stillStuck"
          />
        </Hint>
      </View>
    </>
  )
}

function Hint({children, isBold = false}: {children?: ReactNode; isBold?: boolean}) {
  return (
    <ZorviTypography
      color={NewPalette.grey[500]}
      variant={isBold ? 'caption-medium' : 'caption-regular'}
    >
      {children}
    </ZorviTypography>
  )
}

const styles = StyleSheet.create({wide: {gap: 4, width: '100%'}})
