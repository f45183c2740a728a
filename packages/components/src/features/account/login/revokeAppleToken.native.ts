import {getAuth} from '@react-native-firebase/auth'
import {signInAsync} from 'expo-apple-authentication'
import {getErrorCode} from '@/model/data/getErrorCode'
import {systemClosingTime, withSystemWindow} from '@/model/device/systemWindows'
import {withTimeout} from '@/model/time/withTimeout'

/** In ms. Firebase's iOS client doesn't answer if the session has ended meanwhile. */
const timeout = 10_000

/**
 * Ends the app's access to the user's Apple Account. Apple requires this when an account is deleted. Apple asks
 * the user to sign in again, because Firebase needs a new authorization code. Does nothing if they cancel.
 */
export const revokeAppleToken = async (): Promise<void> => {
  try {
    const {authorizationCode} = await withSystemWindow(signInAsync, systemClosingTime)
    if (authorizationCode) await withTimeout(getAuth().revokeToken(authorizationCode), timeout)
  } catch (error) {
    if (getErrorCode(error) !== 'ERR_REQUEST_CANCELED') throw error
  }
}
