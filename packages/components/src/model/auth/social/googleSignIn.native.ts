import {GoogleSignin, isErrorWithCode, statusCodes} from '@react-native-google-signin/google-signin'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {
  GoogleAuthProvider,
  signInWithCredential,
  type UserCredential,
} from '@/model/data/firebaseClients'

export const configureGoogleSignIn = (webClientId: string): void =>
  GoogleSignin.configure({webClientId: webClientId || undefined})

const requestToken = async () => {
  try {
    const {data} = await GoogleSignin.signIn()
    if (!data) return null
    if (!data.idToken) throw new Error('Google Sign-In failed - no identity token returned')
    return data.idToken
  } catch (error) {
    if (isErrorWithCode(error) && error.code === statusCodes.SIGN_IN_CANCELLED) return null
    throw error
  }
}

/** Returns null if the user cancels. */
export const signInOnGoogleDevice = async (): Promise<UserCredential | null> => {
  const token = await requestToken()
  if (!token) return null
  return signInWithCredential(FirebaseAuth(), GoogleAuthProvider.credential(token))
}

export const signOutOfGoogle = async (): Promise<void> => {
  if (GoogleSignin.getCurrentUser()) await GoogleSignin.signOut()
}
