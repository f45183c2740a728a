import {useEffect} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {resolveDefaultCountry} from '@/model/auth/phoneVerification/number/defaultCountry'
import {useTranslation} from '@/translations/useTranslation'

export const useDefaultSupportedCountryCode = () => {
  const logger = useLoggingService()
  const {i18n} = useTranslation()
  const {country, isKnownRegion, language, region} = resolveDefaultCountry(i18n.language)

  useEffect(() => {
    if (isKnownRegion) return
    logger.logEvent(AnalyticsEvent.PhoneVerification_InvalidDefaultCountry, {
      country: region || undefined,
      default: country,
      language,
    })
  }, [country, isKnownRegion, language, logger, region])

  return country
}
