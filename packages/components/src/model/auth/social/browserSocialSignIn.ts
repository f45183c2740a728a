import {getErrorCode} from '@/model/data/getErrorCode'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {
  appleCredential,
  GoogleAuthProvider,
  signInOnProviderPage,
  signInWithCredential,
  type UserCredential,
} from '@/model/data/firebaseClients'
import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'

const cancelCodes = ['auth/cancelled-popup-request', 'auth/popup-closed-by-user']

/**
 * The local back end accepts plain JSON as an identity token, and has one account for each
 * provider.
 */
const localCredential = (provider: 'apple' | 'google') => {
  const token = JSON.stringify({
    email: `${provider}.person@example.com`,
    name: provider === 'apple' ? 'April Example' : 'Gina Example',
    sub: `local-${provider}`,
  })
  return provider === 'apple'
    ? appleCredential(token, 'local')
    : GoogleAuthProvider.credential(token)
}

/** Returns null if the user cancels. */
export const signInInBrowser = async (
  provider: 'apple' | 'google',
): Promise<UserCredential | null> => {
  if (emulatedServicesAddress()) {
    return signInWithCredential(FirebaseAuth(), localCredential(provider))
  }
  try {
    return await signInOnProviderPage(
      `${provider}.com`,
      provider === 'apple' ? ['email', 'name'] : [],
    )
  } catch (error) {
    if (cancelCodes.includes(getErrorCode(error))) {
      return null
    }
    throw error
  }
}
