import {Semaphore} from 'es-toolkit/promise/semaphore'
import {getApp, getApps, initializeApp} from 'firebase/app'
import {
  browserLocalPersistence,
  browserPopupRedirectResolver,
  connectAuthEmulator,
  getAdditionalUserInfo,
  getAuth,
  initializeAuth,
  inMemoryPersistence,
  isSignInWithEmailLink,
  OAuthProvider,
  PhoneAuthProvider,
  RecaptchaVerifier,
  signInWithPhoneNumber,
  signInWithPopup,
  type User,
  type UserCredential,
} from 'firebase/auth'
import {
  connectDatabaseEmulator,
  type DataSnapshot,
  forceWebSockets,
  getDatabase,
  onValue,
  type Query,
} from 'firebase/database'
import {
  connectFunctionsEmulator,
  getFunctions,
  httpsCallable as libraryHttpsCallable,
} from 'firebase/functions'
import {
  connectStorageEmulator,
  getStorage,
  ref as storageRef,
  type UploadMetadata,
  uploadBytesResumable,
} from 'firebase/storage'
import {FirebaseSettings} from '@/config/settings'
import {storage} from '@/model/store/storage/storage'
import {primaryLanguage} from '@/translations/primaryLanguage'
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
} from 'firebase/auth'
export type {Auth, User, UserCredential} from 'firebase/auth'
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
} from 'firebase/database'
export type {DatabaseReference, DataSnapshot, Query} from 'firebase/database'
export {getDownloadURL, ref as storageRef} from 'firebase/storage'

export type PhoneConfirmation = {
  confirm: (code: string) => Promise<UserCredential>
  verificationId: string | null
}
type PersistedUser = Pick<User, 'isAnonymous' | 'uid'>

const isBrowser = typeof document !== 'undefined'

/** Initializes Firebase. Further calls do nothing. */
export const initializeFirebase = () => {
  if (getApps().length > 0) return
  const {apiKey, appId, databaseURL, projectId, storageBucket} = FirebaseSettings
  const app = initializeApp({
    apiKey,
    appId,
    databaseURL: databaseURL || undefined,
    projectId,
    storageBucket,
  })
  const persistence = isBrowser ? browserLocalPersistence : inMemoryPersistence
  // The language of the text messages and emails that Firebase Auth sends.
  initializeAuth(app, {persistence}).languageCode = primaryLanguage()
}

export const authClient = () => getAuth(getApp())

type ClientName = 'database' | 'functions' | 'storage'

/** Connects each client to the local back end when it is first used. */
const connections: Partial<Record<ClientName, () => void>> = {}

const connectOnFirstUse = <Client>(name: ClientName, client: Client) => {
  const connect = connections[name]
  delete connections[name]
  connect?.()
  return client
}

let isTransportChosen = !isBrowser

export const databaseClient = () => {
  // If a page is closed while it connects, the SDK uses slow long polling on the next visit.
  if (!isTransportChosen) forceWebSockets()
  isTransportChosen = true
  return connectOnFirstUse('database', getDatabase(getApp()))
}
export const functionsClient = () =>
  connectOnFirstUse('functions', getFunctions(getApp(), FirebaseSettings.functionsRegion))
export const storageClient = () => connectOnFirstUse('storage', getStorage(getApp()))

/**
 * Without a valid token, the SDK would call the function as if nobody were signed in. That happens when a laptop
 * wakes up: the token has expired, and the request for a new one fails while the network changes.
 */
const ensureToken = async () => {
  await untilAuthStateReady()
  try {
    await currentUser()?.getIdToken()
  } catch (error) {
    // If the account no longer exists, the SDK has signed the user out.
    if (currentUser()) throw Object.assign(new Error(String(error)), {code: 'unavailable'})
  }
}

export const httpsCallable =
  <Payload, Result>(
    client: ReturnType<typeof functionsClient>,
    name: string,
    options: {timeout?: number},
  ) =>
  async (data: Payload): Promise<{data: Result}> => {
    await ensureToken()
    return libraryHttpsCallable<Payload, Result>(client, name, options)(data)
  }

/** The host as this device reaches it: only the Android emulator needs a special address. */
export const reachableHost = (host: string) => host

export const connectEmulators = (host: string, ports: EmulatorPorts) => {
  connectAuthEmulator(authClient(), `http://${host}:${ports.auth}`, {disableWarnings: true})
  connections.database = () => connectDatabaseEmulator(databaseClient(), host, ports.database)
  connections.functions = () => connectFunctionsEmulator(functionsClient(), host, ports.functions)
  connections.storage = () => connectStorageEmulator(storageClient(), host, ports.storage)
}

export const readValue = (target: Query): Promise<DataSnapshot> =>
  new Promise((resolve, reject) => onValue(target, resolve, reject, {onlyOnce: true}))

/** Only the Android client doesn't notice that the device is online again. */
export const reconnectDatabase = (): void => undefined

/** Runs an operation with the invisible reCAPTCHA that Firebase Auth requires in browsers. */
const withRecaptcha = async <Result>(
  operation: (verifier: RecaptchaVerifier) => Promise<Result>,
): Promise<Result> => {
  const anchor = document.createElement('div')
  document.body.append(anchor)
  const verifier = new RecaptchaVerifier(authClient(), anchor, {size: 'invisible'})
  try {
    return await operation(verifier)
  } finally {
    verifier.clear()
    anchor.remove()
  }
}

/** Sends a sign-in code by text message. Shows a reCAPTCHA only if the device can't be verified otherwise. */
export const startPhoneSignIn = (
  phoneNumber: string,
  _canSignIn: () => boolean,
): Promise<PhoneConfirmation> =>
  withRecaptcha(verifier => signInWithPhoneNumber(authClient(), phoneNumber, verifier))

/** Sends a code to verify a phone number without signing in, and reports the progress. */
export const startPhoneVerification = (
  phoneNumber: string,
  onChange: (change: PhoneVerificationChange) => void,
): void => {
  withRecaptcha(verifier =>
    new PhoneAuthProvider(authClient()).verifyPhoneNumber(phoneNumber, verifier),
  ).then(
    verificationId => onChange({error: null, state: 'sent', verificationId}),
    (error: Error) => onChange({error, state: 'error', verificationId: null}),
  )
}

/** The credential for a number that Android has verified automatically. */
export const autoVerifiedPhoneCredential = (): ReturnType<typeof PhoneAuthProvider.credential> => {
  throw new Error('Browsers can’t verify a phone number automatically')
}

/** For test builds, which use Firebase's test phone numbers. */
export const skipAppVerification = () => {
  authClient().settings.appVerificationDisabledForTesting = true
}

export const isEmailSignInLink = async (link: string): Promise<boolean> =>
  isSignInWithEmailLink(authClient(), link)

export const appleCredential = (idToken: string, rawNonce: string) =>
  new OAuthProvider('apple.com').credential({idToken, rawNonce})

/** Signs in on the web page of Apple or Google. */
export const signInOnProviderPage = (
  providerId: string,
  scopes: readonly string[],
): Promise<UserCredential> => {
  const provider = new OAuthProvider(providerId)
  for (const scope of scopes) provider.addScope(scope)
  return signInWithPopup(authClient(), provider, browserPopupRedirectResolver)
}

export const isNewUser = (credential: UserCredential): boolean =>
  getAdditionalUserInfo(credential)?.isNewUser ?? false

export const currentUser = (): User | null => authClient().currentUser

/**
 * The user that the client is about to restore. The SDK first checks with the back end that the account is
 * still valid, which takes seconds on a slow connection. The user's stored data can be shown before that.
 */
export const persistedUser = (): PersistedUser | null => {
  if (!isBrowser) return null
  const stored = storage.getString(`firebase:authUser:${FirebaseSettings.apiKey}:[DEFAULT]`)
  return stored ? JSON.parse(stored) : null
}

/** Resolves once the client has restored the user. */
export const untilAuthStateReady = (): Promise<void> => authClient().authStateReady()

/** The native SDKs queue uploads themselves; on the web, all of them would share the bandwidth. */
const uploadSlots = new Semaphore(4)

/** Uploads a local file or a data URL. */
export const uploadFile = async (
  path: string,
  uri: string,
  {metadata, onProgress, signal}: UploadOptions = {},
): Promise<UploadedFile> => {
  const target = storageRef(storageClient(), path)
  await uploadSlots.acquire()
  try {
    const response = await fetch(uri, {signal})
    // Otherwise a remote file's error message would be stored as the picture.
    if (!response.ok) throw new Error(`The file can’t be read: ${response.status}`)
    const content = await response.blob()
    const given: UploadMetadata = {contentType: content.type || undefined, ...metadata}
    const task = uploadBytesResumable(target, content, given)
    task.on('state_changed', ({bytesTransferred, totalBytes}) =>
      onProgress?.(bytesTransferred, totalBytes),
    )
    signal?.addEventListener('abort', () => task.cancel())
    await task
  } finally {
    uploadSlots.release()
  }
  return {bucket: target.bucket, fullPath: target.fullPath, name: target.name}
}
