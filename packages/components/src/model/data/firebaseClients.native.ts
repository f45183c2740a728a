import {getApp} from '@react-native-firebase/app'
import {getToken} from '@react-native-firebase/app-check'
import {
  AppleAuthProvider,
  connectAuthEmulator,
  type FirebaseAuthTypes,
  getAdditionalUserInfo,
  getAuth,
  getIdToken,
  isSignInWithEmailLink,
  OAuthProvider,
  PhoneAuthProvider,
  setLanguageCode,
  signInWithCredential,
  signInWithPopup,
  verifyPhoneNumber,
} from '@react-native-firebase/auth'
import {
  connectDatabaseEmulator,
  type DataSnapshot,
  get,
  getDatabase,
  goOffline,
  goOnline,
  type Query,
} from '@react-native-firebase/database'
import {
  connectFunctionsEmulator,
  getFunctions,
  httpsCallable as libraryHttpsCallable,
} from '@react-native-firebase/functions'
import {
  connectStorageEmulator,
  getStorage,
  putFile,
  ref as storageRef,
  uploadString,
} from '@react-native-firebase/storage'
import {Platform} from 'react-native'
import {FirebaseSettings} from '@/config/settings'
import {onReturnToApp} from '@/model/device/onReturnToApp'
import {primaryLanguage} from '@/translations/primaryLanguage'
import {callFunction} from './calls/callFunction'
import type {
  EmulatorPorts,
  PhoneVerificationChange,
  UploadOptions,
  UploadedFile,
} from './clientTypes'

export {
  EmailAuthProvider,
  fetchSignInMethodsForEmail,
  getAdditionalUserInfo,
  getIdTokenResult,
  GoogleAuthProvider,
  linkWithCredential,
  onAuthStateChanged,
  PhoneAuthProvider,
  reauthenticateWithCredential,
  reload,
  signInAnonymously,
  signInWithCredential,
  signInWithCustomToken,
  signInWithEmailAndPassword,
  signInWithEmailLink,
  signOut,
  updatePassword,
  updatePhoneNumber,
} from '@react-native-firebase/auth'
export type Auth = FirebaseAuthTypes.Module
export type User = FirebaseAuthTypes.User
export type UserCredential = FirebaseAuthTypes.UserCredential
export {
  endAt,
  equalTo,
  limitToLast,
  onChildAdded,
  onChildChanged,
  onChildRemoved,
  onValue,
  orderByChild,
  push,
  query,
  ref,
  remove,
  set,
  startAt,
  update,
} from '@react-native-firebase/database'
export type {DatabaseReference, DataSnapshot, Query} from '@react-native-firebase/database'
export {getDownloadURL, ref as storageRef} from '@react-native-firebase/storage'

export type PhoneConfirmation = {
  confirm: (code: string) => Promise<UserCredential>
  verificationId: string | null
}
type PersistedUser = Pick<User, 'isAnonymous' | 'uid'>

/**
 * The native SDKs initialize themselves from the app's service files. This sets the language of the text
 * messages and emails that Firebase Auth sends.
 */
export const initializeFirebase = () => void setLanguageCode(authClient(), primaryLanguage())

export const authClient = () => getAuth(getApp())
export const databaseClient = () => getDatabase(getApp())
export const functionsClient = () => getFunctions(getApp(), FirebaseSettings.functionsRegion)
export const storageClient = () => getStorage(getApp())

/** The host as this device reaches it: the Android emulator needs a special address. */
export const reachableHost = (host: string) =>
  Platform.OS === 'android' && (host === 'localhost' || host === '127.0.0.1') ? '10.0.2.2' : host

/** URL of the local back end; undefined in production. */
let functionsHost: string | undefined

export const connectEmulators = (host: string, ports: EmulatorPorts) => {
  functionsHost = `http://${reachableHost(host)}:${ports.functions}`
  connectAuthEmulator(authClient(), `http://${host}:${ports.auth}`)
  connectDatabaseEmulator(databaseClient(), host, ports.database)
  connectFunctionsEmulator(functionsClient(), host, ports.functions)
  connectStorageEmulator(storageClient(), host, ports.storage)
}

const functionUrl = (name: string) => {
  const {projectId} = getApp().options
  const region = FirebaseSettings.functionsRegion
  return functionsHost
    ? `${functionsHost}/${projectId}/${region}/${name}`
    : `https://${region}-${projectId}.cloudfunctions.net/${name}`
}

/** The user's ID token and the App Check token, which proves that the genuine app is calling. */
const callerHeaders = async () => {
  const user = currentUser()
  const [idToken, appCheck] = await Promise.all([
    user && getIdToken(user),
    // The back end decides how to handle calls without an App Check token.
    functionsHost ? undefined : getToken(getApp().appCheck()).catch(() => undefined),
  ])
  return {
    ...(idToken && {Authorization: `Bearer ${idToken}`}),
    ...(appCheck?.token && {'X-Firebase-AppCheck': appCheck.token}),
  }
}

/** On Android, React Native Firebase runs only one call at a time. */
export const httpsCallable =
  <Payload, Result>(
    client: ReturnType<typeof functionsClient>,
    name: string,
    options: {timeout?: number},
  ) =>
  (data: Payload): Promise<{data: Result}> =>
    Platform.OS === 'android'
      ? callFunction<Result>({
          address: functionUrl(name),
          data,
          headers: callerHeaders,
          timeout: options.timeout,
        })
      : libraryHttpsCallable<Payload, Result>(client, name, options)(data)

export const readValue = (target: Query): Promise<DataSnapshot> => get(target)

/**
 * Connects the database when the device is online again or the user returns. Only the Android client doesn't
 * do that itself: it waits up to 30 seconds between its attempts.
 */
export const reconnectDatabase = (): void => {
  if (Platform.OS !== 'android') return
  void goOffline(databaseClient())
  void goOnline(databaseClient())
}

/**
 * Sends a sign-in code by text message. Shows a reCAPTCHA only if the device can't be verified otherwise.
 *
 * Android can read the message itself, up to a minute later, and then signs the user in if `canSignIn` returns
 * true. The library's `signInWithPhoneNumber` always would, even if the user has signed in otherwise.
 */
export const startPhoneSignIn = (
  phoneNumber: string,
  canSignIn: () => boolean,
): Promise<PhoneConfirmation> =>
  new Promise((resolve, reject) => {
    const signIn = (credential: ReturnType<typeof PhoneAuthProvider.credential>) =>
      signInWithCredential(authClient(), credential)
    startPhoneVerification(phoneNumber, ({error, state, verificationId}) => {
      const confirm = (code: string) => signIn(PhoneAuthProvider.credential(verificationId, code))
      if (error) reject(error)
      else if (state !== 'verified') resolve({confirm, verificationId})
      else if (canSignIn()) {
        signIn(autoVerifiedPhoneCredential()).then(() => resolve({confirm, verificationId}), reject)
      }
    })
  })

/** In seconds. In this time, Android reads the code itself, and a repeated request doesn't send another one. */
const autoReadTime = 60

/** In ms: a reCAPTCHA page also covers the app, and Firebase only sends the code after it. */
const repeatDelay = 5000

/**
 * Calls back if no code has been sent although the user is back in the app: on Android, Firebase reports nothing
 * if the user leaves the app while it sends the code. Returns a function that unsubscribes.
 */
const onLostCode = (repeat: () => void) => {
  if (Platform.OS !== 'android') return () => undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  const unsubscribe = onReturnToApp(() => {
    clearTimeout(timer)
    timer = setTimeout(repeat, repeatDelay)
  })
  return () => {
    clearTimeout(timer)
    unsubscribe()
  }
}

/** Sends a code to verify a phone number without signing in, and reports the progress. */
export const startPhoneVerification = (
  phoneNumber: string,
  onChange: (change: PhoneVerificationChange) => void,
): void => {
  const request = (sendsNewCode: boolean) =>
    verifyPhoneNumber(authClient(), phoneNumber, autoReadTime, sendsNewCode).on(
      'state_changed',
      ({error, state, verificationId}) => {
        stopWaiting()
        onChange({error, state, verificationId})
      },
    )
  const stopWaiting = onLostCode(() => request(false))
  request(true)
}

/**
 * The credential for a number that Android has verified automatically. React Native Firebase stores it
 * internally and uses it for a credential without ids.
 */
export const autoVerifiedPhoneCredential = (): ReturnType<typeof PhoneAuthProvider.credential> =>
  PhoneAuthProvider.credential(null, null)

/** For test builds, which use Firebase's test phone numbers. */
export const skipAppVerification = () => {
  authClient().settings.appVerificationDisabledForTesting = true
}

export const isEmailSignInLink = (link: string): Promise<boolean> =>
  isSignInWithEmailLink(authClient(), link)

export const appleCredential = (idToken: string, rawNonce: string) =>
  AppleAuthProvider.credential(idToken, rawNonce)

/** Signs in on the web page of Apple or Google. */
export const signInOnProviderPage = (
  providerId: string,
  scopes: readonly string[],
): Promise<UserCredential> => {
  const provider = new OAuthProvider(providerId)
  for (const scope of scopes) provider.addScope(scope)
  return signInWithPopup(authClient(), provider)
}

export const isNewUser = (credential: UserCredential): boolean =>
  getAdditionalUserInfo(credential)?.isNewUser ?? false

export const currentUser = (): User | null => authClient().currentUser

/** The native SDKs restore the user without a network request. */
export const persistedUser = (): PersistedUser | null => null

export const untilAuthStateReady = async (): Promise<void> => {}

/** Uploads a local file or a data URL. */
export const uploadFile = async (
  path: string,
  uri: string,
  {metadata, onProgress, signal}: UploadOptions = {},
): Promise<UploadedFile> => {
  const target = storageRef(storageClient(), path)
  const task = uri.startsWith('data:')
    ? uploadString(target, uri, 'data_url', metadata)
    : putFile(target, uri, metadata)
  task.on('state_changed', ({bytesTransferred, totalBytes}) =>
    onProgress?.(bytesTransferred, totalBytes),
  )
  signal?.addEventListener('abort', () => void task.cancel())
  await task
  return {bucket: target.bucket, fullPath: target.fullPath, name: target.name}
}
