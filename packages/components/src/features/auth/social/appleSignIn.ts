import {signInInBrowser} from '@/model/auth/social/browserSocialSignIn'
import type {UserCredential} from '@/model/data/firebaseClients'

/** Apple tells the name only the first time. */
type AppleSignIn = {credential: UserCredential; firstName: string; lastName: string}

export const isAppleSignInSupported = (): boolean => true

/** Null when the person changed their mind. */
export const signInOnAppleDevice = async (): Promise<AppleSignIn | null> => {
  const credential = await signInInBrowser('apple')
  return credential && {credential, firstName: credential.user.displayName ?? '', lastName: ''}
}
