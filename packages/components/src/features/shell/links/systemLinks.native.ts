import {getInstallReferrerAsync} from 'expo-application'
import {getStringAsync, hasStringAsync, hasUrlAsync} from 'expo-clipboard'
import {Linking, Platform} from 'react-native'
import {takeRestartMarker} from '@/model/device/restartMarker'
import {linkOfReferrer} from '@/model/navigation/links/playStorePage'

/** iOS tells whether a link was copied without asking the person, Android only about any text. */
export const hasCopiedLink = async (): Promise<boolean> =>
  Platform.OS === 'ios' ? hasUrlAsync() : hasStringAsync()
export const readCopiedText = async (): Promise<string> => getStringAsync()

/** The link that brought somebody to the store; Apple's doesn't hand it on. */
export const readInstallLink = async (): Promise<string> =>
  Platform.OS === 'android' ? linkOfReferrer(await getInstallReferrerAsync()) : ''

/**
 * The link that opened the window, which an iPhone's shell tells by itself. To a script that the app has
 * restarted, phones go on naming the link from before.
 */
export const readLaunchLink = async (linkOfWindow?: string): Promise<string | null> =>
  takeRestartMarker() ? null : (linkOfWindow ?? (await Linking.getInitialURL()) ?? null)

export const readReferer = (): string | undefined => undefined

export const onSystemLink = (listener: (link: string) => void): (() => void) => {
  const subscription = Linking.addEventListener('url', ({url}) => listener(url))
  return () => subscription.remove()
}
