import {Hosts} from '@/config/settings'

/** The marketing parameters of opened links: the first and the last value seen. */
export type TrackingParams = {
  demoSessionId?: string
  optimizeFirstSeen?: string
  optimizeLastSeen?: string
  utmCampaignFirstSeen?: string
  utmCampaignLastSeen?: string
  utmContentFirstSeen?: string
  utmContentLastSeen?: string
  utmMediumFirstSeen?: string
  utmMediumLastSeen?: string
  utmSourceFirstSeen?: string
  utmSourceLastSeen?: string
  utmTermFirstSeen?: string
  utmTermLastSeen?: string
}

const knownSources = [
  'bing',
  'duckduckgo',
  'facebook',
  'google',
  'zorvi',
  'instagram',
  'yahoo',
] as const

const mediumOfSource = new Map([
  ['direct', 'none'],
  ['sendinblue', 'email'],
  ['transact-email', 'email'],
  ['bing', 'search'],
  ['duckduckgo', 'search'],
  ['google', 'search'],
  ['facebook', 'social'],
  ['instagram', 'social'],
  ['linkedin', 'social'],
])

/** Derives the traffic source from the referrer; '' if the referrer is no valid URL. */
export const resolveDefaultSource = (referer: string) => {
  if (!referer) return 'direct'
  if (!URL.canParse(referer)) return ''
  const {host} = new URL(referer)
  return knownSources.find(name => host.includes(`${name}.`)) ?? host
}

export const resolveDefaultMedium = (source: string) => {
  if (!source) return ''
  if (source === Hosts.socialLinkShortener) return 'social'
  return mediumOfSource.get(source) ?? 'referral'
}

/** Only browsers have a referrer. Without one, only the link's own parameters count. */
export const resolveUrlParams = (url: URL, referer?: string) => {
  const read = (key: string) => url.searchParams.get(key) ?? ''
  const utmSource =
    read('utm_source') || (referer === undefined ? '' : resolveDefaultSource(referer))
  return {
    optimize: read('optimize'),
    utmCampaign: read('utm_campaign'),
    utmContent: read('utm_content'),
    utmMedium: read('utm_medium') || (referer === undefined ? '' : resolveDefaultMedium(utmSource)),
    utmSource,
    utmTerm: read('utm_term'),
  }
}

const parameterNames = [
  'optimize',
  'utmCampaign',
  'utmContent',
  'utmMedium',
  'utmSource',
  'utmTerm',
] as const

export const addTrackingParams = (
  stored: TrackingParams,
  {location, referer}: {location: string; referer?: string},
): TrackingParams => {
  if (!URL.canParse(location)) return stored
  const url = new URL(location)
  const found = resolveUrlParams(url, referer)
  const params = {...stored}
  const demoSessionId = url.searchParams.get('demo_session_id')
  if (demoSessionId) params.demoSessionId = demoSessionId
  for (const name of parameterNames) {
    if (!found[name]) continue
    params[`${name}FirstSeen`] ||= found[name]
    params[`${name}LastSeen`] = found[name]
  }
  return params
}

/** @public */
export const BuildUrlWithQueryParams = (
  address: string,
  values: Record<string, string[] | string | null | undefined>,
) => {
  const url = new URL(address)
  for (const [key, value] of Object.entries(values)) {
    if (Array.isArray(value)) value.forEach(entry => url.searchParams.append(key, entry))
    else if (value) url.searchParams.set(key, value)
  }
  return url.toString()
}
