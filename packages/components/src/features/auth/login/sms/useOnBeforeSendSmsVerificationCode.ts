import {Platform} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {getErrorDetails} from '@/model/auth/phoneVerification/getErrorDetails'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {resolveDeviceDetails} from './resolveDeviceDetails'
import {NoAccountError, PreflightFailedError} from './smsErrors'

type PlannedMessage = {country: string; formattedPhoneNumber: string; fullName?: string}

/** Asks the back end whether an SMS may be sent. Throws if not. */
export const useOnBeforeSendSmsVerificationCode = ({
  context,
  isLoggingIn,
}: {
  context: string
  isLoggingIn: boolean
}) => {
  const logger = useLoggingService()

  const checkAccount = async ({country, formattedPhoneNumber}: PlannedMessage) => {
    const properties = {context, country}
    logger.logEvent(AnalyticsEvent.Login_SMS_AccountCheckStart, properties)
    try {
      const {data} = await FirebaseFunctionsCallable<{accountExists?: boolean} | null>({
        logger,
        name: 'api-fetch',
        payload: {phoneNumber: formattedPhoneNumber, type: 'accountExists'},
      })
      if (data?.accountExists !== true) throw new NoAccountError()
    } catch (error) {
      logger.logEvent(AnalyticsEvent.Login_SMS_AccountCheckFailed, {
        ...properties,
        ...getErrorDetails(error),
      })
      throw error
    }
    logger.logEvent(AnalyticsEvent.Login_SMS_AccountCheckSuccess, properties)
  }

  return async (message: PlannedMessage) => {
    if (isLoggingIn) await checkAccount(message)
    const {data} = await FirebaseFunctionsCallable<{authorized?: boolean} | null>({
      logger,
      name: 'api-fetch',
      payload: {
        context,
        device: await resolveDeviceDetails(),
        fullName: message.fullName ?? '',
        phoneNumber: message.formattedPhoneNumber,
        type: 'authPreflight',
        version: Platform.Version,
      },
    })
    if (data?.authorized !== true) throw new PreflightFailedError()
  }
}
