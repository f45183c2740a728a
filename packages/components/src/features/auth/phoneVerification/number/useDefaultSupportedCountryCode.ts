import {useEffect} from 'react'
import {useTranslation} from '../../../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../../../analytics/AnalyticsEvent'
import {useLoggingService} from '../../../analytics/LoggingContext'
import {resolveDefaultCountry} from './defaultCountry'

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
