import {AppleAuthenticationScope, signInAsync} from 'expo-apple-authentication'
import {CryptoDigestAlgorithm, digestStringAsync, randomUUID} from 'expo-crypto'
import {Platform} from 'react-native'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {
  appleCredential,
  signInOnProviderPage,
  signInWithCredential,
  type UserCredential,
} from '@/model/data/firebaseClients'

/** Apple only provides the name at the first sign-in. */
type AppleSignIn = {credential: UserCredential; firstName: string; lastName: string}

export const isAppleSignInSupported = (): boolean =>
  Platform.OS === 'ios' || Platform.OS === 'android'

const cancelCodes = [
  'ERR_REQUEST_CANCELED',
  'auth/web-context-canceled',
  'auth/web-context-cancelled',
]

const signInOnIos = async (): Promise<AppleSignIn> => {
  const rawNonce = randomUUID()
  const {fullName, identityToken} = await signInAsync({
    // Apple's token contains this hash. Firebase Auth compares it with `rawNonce`, so that a stolen token
    // can't be used.
    nonce: await digestStringAsync(CryptoDigestAlgorithm.SHA256, rawNonce),
    requestedScopes: [AppleAuthenticationScope.EMAIL, AppleAuthenticationScope.FULL_NAME],
  })
  if (!identityToken) throw new Error('Apple Sign-In failed - no identify token returned')
  const apple = appleCredential(identityToken, rawNonce)
  return {
    credential: await signInWithCredential(FirebaseAuth(), apple),
    firstName: fullName?.givenName ?? '',
    lastName: fullName?.familyName ?? '',
  }
}

/** Android has no native Apple sign-in, so Firebase Auth opens Apple's web page. */
const signInOnAndroid = async (): Promise<AppleSignIn> => {
  const credential = await signInOnProviderPage('apple.com', ['email', 'name'])
  return {credential, firstName: credential.user.displayName ?? '', lastName: ''}
}

/** Resolves to null if the user cancels. */
export const signInOnAppleDevice = async (): Promise<AppleSignIn | null> => {
  try {
    if (Platform.OS === 'ios') return await signInOnIos()
    if (Platform.OS === 'android') return await signInOnAndroid()
  } catch (error) {
    if (error instanceof Error && 'code' in error && cancelCodes.includes(String(error.code))) {
      return null
    }
    throw error
  }
  throw new Error('Platform not supported')
}
