import {createContext} from 'react'

export type SocialAuthResult = {
  isNewUser: boolean
  /** Profile data from Apple or Google. */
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

/** The sign-in functions resolve to null if the user cancels. */
export type SocialAuthService = {
  isAppleAuthSupported: () => boolean
  signInWithApple: () => Promise<SocialAuthResult | null>
  signInWithGoogle: () => Promise<SocialAuthResult | null>
}

export const SocialAuthContext = createContext<SocialAuthService | null>(null)
