import {createContext} from 'react'

export type SocialAuthResult = {
  isNewUser: boolean
  /** What Apple or Google tells about the account. */
  profile: {email?: string; emailVerified?: boolean; isPrivateEmail?: boolean}
  user: {
    displayName: string
    email: string
    emailVerified: boolean
    isAnonymous: boolean
    photoURL: string
    uid: string
  }
}

/** A sign-in answers null when the person changed their mind. */
export type SocialAuthService = {
  isAppleAuthSupported: () => boolean
  signInWithApple: () => Promise<SocialAuthResult | null>
  signInWithGoogle: () => Promise<SocialAuthResult | null>
}

export const SocialAuthContext = createContext<SocialAuthService | null>(null)
