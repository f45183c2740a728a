import {copyText} from '@/model/device/copyText'

type ShareResult = {
  /** With what the person shared, where the system tells. */
  activity?: string
  outcome: 'copied' | 'dismissed' | 'shared'
}

/** Some browsers have no share sheet: there the link is copied, which may still be on its way. */
export const openShareSheet = async (
  link: Promise<string> | string,
  message = '',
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
