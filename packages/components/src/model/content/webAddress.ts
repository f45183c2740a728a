import {parseUrl} from '@/translations/parseUrl'

/** Adds "https://" to addresses that were entered without a scheme. */
export const addScheme = (text: string) => {
  const address = text.trim()
  return address === '' || /^https?:\/\//i.test(address) ? address : `https://${address}`
}

export const isWebAddress = (text: string) => {
  // `URL` accepts spaces, but such a text is more than an address: a video link with its passcode, for example.
  const url = /\s/.test(text) ? undefined : parseUrl(text)
  return url !== undefined && /^https?:$/.test(url.protocol) && url.hostname.includes('.')
}
