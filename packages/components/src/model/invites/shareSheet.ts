import {copyText} from '@/model/device/copyText'

type ShareResult = {
  /** The app that the user has shared with, if the system reports it. */
  activity?: string
  outcome: 'copied' | 'dismissed' | 'shared'
}

/** Shares a link, which may still be loading. Browsers without a share sheet copy it instead. */
export const openShareSheet = async (
  link: Promise<string> | string,
  message = '',
  _tintColor?: string,
): Promise<ShareResult> => {
  if (!globalThis.navigator?.share) {
    await copyText(link)
    return {outcome: 'copied'}
  }
  const address = await link
  try {
    await globalThis.navigator.share({text: message ? `${message} ${address}` : address})
    return {outcome: 'shared'}
  } catch (error) {
    if (error instanceof Error && error.name === 'AbortError') return {outcome: 'dismissed'}
    throw error
  }
}
