import {setStringAsync} from 'expo-clipboard'

type ShareResult = {
  /** With what the person shared, where the system tells. */
  activity?: string
  outcome: 'copied' | 'dismissed' | 'shared'
}

/** Some browsers have no share sheet: there the link is copied. */
export const openShareSheet = async (link: string, message = ''): Promise<ShareResult> => {
  if (!globalThis.navigator?.share) {
    await setStringAsync(link)
    return {outcome: 'copied'}
  }
  try {
    await globalThis.navigator.share({text: message ? `${message} ${link}` : link})
    return {outcome: 'shared'}
  } catch (error) {
    if (error instanceof Error && error.name === 'AbortError') return {outcome: 'dismissed'}
    throw error
  }
}
