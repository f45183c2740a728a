import {signInInBrowser} from '@/model/auth/social/browserSocialSignIn'
import type {UserCredential} from '@/model/data/firebaseClients'

/** Apple only provides the name at the first sign-in. */
type AppleSignIn = {credential: UserCredential; firstName: string; lastName: string}

export const isAppleSignInSupported = (): boolean => true

/** Resolves to null if the user cancels. */
export const signInOnAppleDevice = async (): Promise<AppleSignIn | null> => {
  const credential = await signInInBrowser('apple')
  return credential && {credential, firstName: credential.user.displayName ?? '', lastName: ''}
}
