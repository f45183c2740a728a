import {parseUrl} from '@/translations/parseUrl'

type UrlTrackingParams = {
  demoSessionId?: string | null
  email?: string | null
  optimizeFirstSeen?: string | null
  utmCampaignFirstSeen?: string | null
  utmContentFirstSeen?: string | null
  utmMediumFirstSeen?: string | null
  utmSourceFirstSeen?: string | null
  utmTermFirstSeen?: string | null
}

const queryKeys = [
  ['demoSessionId', 'demo_session_id'],
  ['email', 'email'],
  ['optimizeFirstSeen', 'optimize'],
  ['utmCampaignFirstSeen', 'utm_campaign'],
  ['utmContentFirstSeen', 'utm_content'],
  ['utmMediumFirstSeen', 'utm_medium'],
  ['utmSourceFirstSeen', 'utm_source'],
  ['utmTermFirstSeen', 'utm_term'],
] as const

export class AnalyticsUtils {
  /** Adds a visitor's tracking parameters to a URL. A path without a host is returned unchanged. */
  static mergeTrackingParamsIntoUrl(address: string, params: UrlTrackingParams) {
    const url = parseUrl(address)
    if (!url) return address
    for (const [field, key] of queryKeys) {
      const value = params[field]
      if (value) url.searchParams.set(key, value)
    }
    return url.toString()
  }
}
