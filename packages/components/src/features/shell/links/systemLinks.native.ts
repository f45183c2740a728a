import {getInstallReferrerAsync} from 'expo-application'
import {getStringAsync, hasStringAsync, hasUrlAsync} from 'expo-clipboard'
import {Linking, Platform} from 'react-native'
import {takeRestartMarker} from '@/model/device/restartMarker'
import {linkOfReferrer} from '@/model/navigation/links/playStorePage'

/** iOS can check for a copied link without asking the user. Android can only check for any text. */
export const hasCopiedLink = async (): Promise<boolean> =>
  Platform.OS === 'ios' ? hasUrlAsync() : hasStringAsync()
export const readCopiedText = async (): Promise<string> => getStringAsync()

/** The link that led the user to the Play Store. Apple's App Store doesn't pass it on. */
export const readInstallLink = async (): Promise<string> =>
  Platform.OS === 'android' ? linkOfReferrer(await getInstallReferrerAsync()) : ''

/**
 * The link that opened the window, which native code reports on iOS. After the app has restarted
 * its JavaScript, `Linking.getInitialURL` still returns the old link.
 */
export const readLaunchLink = async (linkOfWindow?: string): Promise<string | null> =>
  takeRestartMarker() ? null : (linkOfWindow ?? (await Linking.getInitialURL()) ?? null)

export const readReferer = (): string | undefined => undefined

export const onSystemLink = (listener: (link: string) => void): (() => void) => {
  const subscription = Linking.addEventListener('url', ({url}) => listener(url))
  return () => subscription.remove()
}
