import {SettingsRetry} from '../SettingsRetry'
import {CodeVerificationForm} from './CodeVerificationForm'
import type {useSmsSignIn} from './useSmsSignIn'

/** Code entry, or a retry button if creating the user's settings record has failed. */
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
