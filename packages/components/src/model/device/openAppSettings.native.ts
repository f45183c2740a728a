import {Linking} from 'react-native'
import {onReturnToApp} from './onReturnToApp'
import {withSystemWindow} from './systemWindows'

const waitForReturn = () =>
  new Promise<void>(resolve => {
    const stop = onReturnToApp(() => {
      stop()
      resolve()
    })
  })

/**
 * Opens the app's page in the system settings. iOS ends the app when the user changes a permission there, and
 * Android when they revoke one.
 */
export const openAppSettings = (): Promise<void> => {
  void withSystemWindow(waitForReturn)
  return Linking.openSettings()
}
