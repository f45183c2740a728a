import {parseUrl} from '@/translations/parseUrl'

/** Adds "https://" to addresses that were entered without a scheme. */
export const addScheme = (text: string) => {
  const address = text.trim()
  return address === '' || /^https?:\/\//i.test(address) ? address : `https://${address}`
}

export const isWebAddress = (text: string) => {
  const url = parseUrl(text)
  return url !== undefined && /^https?:$/.test(url.protocol) && url.hostname.includes('.')
}
