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
import {connectFunctionsEmulator, getFunctions} from 'firebase/functions'
import {
  connectStorageEmulator,
  getStorage,
  ref as storageRef,
  type UploadMetadata,
  uploadBytesResumable,
} from 'firebase/storage'
import {FirebaseSettings} from '@/config/settings'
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
  onIdTokenChanged,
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
export {httpsCallable} from 'firebase/functions'
export {getDownloadURL, ref as storageRef} from 'firebase/storage'

export type PhoneConfirmation = {
  confirm: (code: string) => Promise<UserCredential>
  verificationId: string | null
}
type PersistedUser = Pick<User, 'isAnonymous' | 'uid'>

const isBrowser = typeof document !== 'undefined'

/** Makes the clients ready. Later calls change nothing. */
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
  // Codes and links come in texts and mails that people should be able to read.
  initializeAuth(app, {persistence}).languageCode = primaryLanguage()
}

export const authClient = () => getAuth(getApp())

type ClientName = 'database' | 'functions' | 'storage'

/** What points a client at the local back end, until its first use. */
const connections: Partial<Record<ClientName, () => void>> = {}

const connectOnFirstUse = <Client>(name: ClientName, client: Client) => {
  const connect = connections[name]
  delete connections[name]
  connect?.()
  return client
}

let isTransportChosen = !isBrowser

export const databaseClient = () => {
  // A page closed too early makes the next one fall back to long polling, which takes seconds.
  if (!isTransportChosen) forceWebSockets()
  isTransportChosen = true
  return connectOnFirstUse('database', getDatabase(getApp()))
}
export const functionsClient = () =>
  connectOnFirstUse('functions', getFunctions(getApp(), FirebaseSettings.functionsRegion))
export const storageClient = () => connectOnFirstUse('storage', getStorage(getApp()))

/** The name under which this device reaches the host. */
export const reachableHost = (host: string) => host

export const connectEmulators = (host: string, ports: EmulatorPorts) => {
  connectAuthEmulator(authClient(), `http://${host}:${ports.auth}`, {disableWarnings: true})
  connections.database = () => connectDatabaseEmulator(databaseClient(), host, ports.database)
  connections.functions = () => connectFunctionsEmulator(functionsClient(), host, ports.functions)
  connections.storage = () => connectStorageEmulator(storageClient(), host, ports.storage)
}

export const readValue = (target: Query): Promise<DataSnapshot> =>
  new Promise((resolve, reject) => onValue(target, resolve, reject, {onlyOnce: true}))

/** Lends an operation the proof that a person asks, which browsers must bring themselves. */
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

/** Sends the code by SMS. Where the device can tell that a person asks, nothing more is shown. */
export const startPhoneSignIn = (
  phoneNumber: string,
  _forceResend = false,
): Promise<PhoneConfirmation> =>
  withRecaptcha(verifier => signInWithPhoneNumber(authClient(), phoneNumber, verifier))

/** Sends a code that proves a number without signing in; tells how that goes until it ends. */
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

/** What proves the number of a phone that needed no message. */
export const autoVerifiedPhoneCredential = (): ReturnType<typeof PhoneAuthProvider.credential> => {
  throw new Error('A browser proves no number by itself')
}

/** For test builds, whose numbers get no message. */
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
 * Whom the client is about to report. It first asks the back end whether they still may, which takes
 * seconds on a slow line, and their own data lie on the device.
 */
export const persistedUser = (): PersistedUser | null => {
  if (!isBrowser) return null
  const kept = localStorage.getItem(`firebase:authUser:${FirebaseSettings.apiKey}:[DEFAULT]`)
  return kept && JSON.parse(kept)
}

/** Until then a remembered user is not in the client yet. */
export const untilAuthStateReady = (): Promise<void> => authClient().authStateReady()

/** A phone's client keeps an order of its own; here all files would share the line. */
const uploadSlots = new Semaphore(4)

/** Stores a file of the device, or one given as a data URL. */
export const uploadFile = async (
  path: string,
  uri: string,
  {metadata, onProgress, signal}: UploadOptions = {},
): Promise<UploadedFile> => {
  const target = storageRef(storageClient(), path)
  await uploadSlots.acquire()
  try {
    const content = await (await fetch(uri, {signal})).blob()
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
