import {SettingsRetry} from '../SettingsRetry'
import {CodeVerificationForm} from './CodeVerificationForm'
import type {useSmsSignIn} from './useSmsSignIn'

/** What follows an SMS: its code, or another try at the record that could not be made. */
export function SmsCodeForm({sms}: {sms: ReturnType<typeof useSmsSignIn>}) {
  const {codeValidationRequest, isCreatingSettings, retrySettings, verificationCodeRequest} = sms
  if (retrySettings) return <SettingsRetry isBusy={isCreatingSettings} onRetry={retrySettings} />
  return (
    <CodeVerificationForm
      error={codeValidationRequest.error}
      formattedPhoneNumber={sms.verificationInput.maskedPhoneNumber}
      isResending={verificationCodeRequest.loading}
      loading={
        codeValidationRequest.loading || verificationCodeRequest.loading || isCreatingSettings
      }
      onResend={sms.handleResend}
      onSubmit={sms.handleVerificationCodeSubmit}
      resendError={verificationCodeRequest.error}
    />
  )
}
