import {parseUrl} from '@/translations/parseUrl'

/** People write addresses the short way. */
export const withScheme = (text: string) => {
  const address = text.trim()
  return address === '' || /^https?:\/\//i.test(address) ? address : `https://${address}`
}

export const isWebAddress = (text: string) => {
  const url = parseUrl(text)
  return url !== undefined && /^https?:$/.test(url.protocol) && url.hostname.includes('.')
}
