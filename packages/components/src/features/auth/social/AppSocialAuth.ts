import type {ZorviConfig} from '@/config/ZorviConfig'
import {configureGoogleSignIn, signInOnGoogleDevice} from '@/model/auth/social/googleSignIn'
import {getAdditionalUserInfo, isNewUser, type UserCredential} from '@/model/data/firebaseClients'
import {combineGivenAndFamilyName} from '@/model/members/combineNamesInSameOrder'
import {isAppleSignInSupported, signInOnAppleDevice} from './appleSignIn'
import type {SocialAuthResult, SocialAuthService} from './SocialAuthContext'

/** Apple returns booleans as strings. */
const isTrue = (value: unknown) =>
  value === undefined || value === null ? undefined : String(value) === 'true'

const readResult = (credential: UserCredential): SocialAuthResult => {
  const {user} = credential
  const profile: Record<string, unknown> = {...getAdditionalUserInfo(credential)?.profile}
  return {
    isNewUser: isNewUser(credential),
    profile: {
      email: typeof profile.email === 'string' ? profile.email : undefined,
      emailVerified: isTrue(profile.email_verified),
      isPrivateEmail: isTrue(profile.is_private_email),
    },
    user: {
      displayName: user.displayName ?? '',
      email: user.email ?? '',
      emailVerified: user.emailVerified,
      isAnonymous: user.isAnonymous,
      photoURL: user.photoURL ?? '',
      uid: user.uid,
    },
  }
}

/** Sign-in with Apple and Google. The app creates one instance. */
export class AppSocialAuth implements SocialAuthService {
  constructor({GOOGLE_SIGN_IN_WEB_CLIENT_ID}: Pick<ZorviConfig, 'GOOGLE_SIGN_IN_WEB_CLIENT_ID'>) {
    configureGoogleSignIn(GOOGLE_SIGN_IN_WEB_CLIENT_ID)
  }

  isAppleAuthSupported = () => isAppleSignInSupported()

  signInWithApple = async () => {
    const signedIn = await signInOnAppleDevice()
    if (!signedIn) return null
    const result = readResult(signedIn.credential)
    const displayName = combineGivenAndFamilyName(signedIn.firstName, signedIn.lastName)
    return {...result, user: {...result.user, displayName}}
  }

  signInWithGoogle = async () => {
    const credential = await signInOnGoogleDevice()
    return credential && readResult(credential)
  }
}
