/** Fakes of the native Firebase modules, based on Firebase's web SDK. */
import {deleteApp, type FirebaseApp, initializeApp} from 'firebase/app'
import * as auth from 'firebase/auth'
import * as database from 'firebase/database'
import {connectFunctionsEmulator, getFunctions, httpsCallable} from 'firebase/functions'
import * as storage from 'firebase/storage'
import {createAppleAccount} from './apple.ts'
import type {Answers} from './turboModules.ts'

export type BackEndPorts = Record<'auth' | 'database' | 'functions' | 'storage', number>
type Emit = (event: string, body: unknown) => void
type Modifier = {key?: string; name: string; value: unknown}

const appName = '[DEFAULT]'
const options = {
  apiKey: 'any',
  appId: '1:1:android:1',
  databaseURL: 'https://demo-zorvi.firebaseio.com',
  projectId: 'demo-zorvi',
  storageBucket: 'demo-zorvi.appspot.com',
}

/** Native Firebase errors have their code and message in `userInfo`. */
const fail = (error: any): never => {
  const code = String(error.code ?? 'unknown').replace(/^\w+\//, '')
  const message = String(error.message).replace(/ ?\[\d{3}\]$/, '')
  const userInfo = {code, details: error.details ?? null, message}
  throw Object.assign(new Error(message), {code, userInfo})
}

const describeUser = (user: auth.User) => ({
  displayName: user.displayName,
  email: user.email,
  emailVerified: user.emailVerified,
  isAnonymous: user.isAnonymous,
  metadata: {creationTime: Date.now(), lastSignInTime: Date.now()},
  multiFactor: {enrolledFactors: []},
  phoneNumber: user.phoneNumber,
  photoURL: user.photoURL,
  providerData: user.providerData,
  providerId: 'firebase',
  tenantId: null,
  uid: user.uid,
})

/** Calls the REST API, for methods that Firebase's Node SDK doesn't have. */
const callAuth = async (port: number, method: string, body: object): Promise<any> => {
  const address = `http://localhost:${port}/identitytoolkit.googleapis.com/v2/accounts:${method}`
  const response = await fetch(`${address}?key=any`, {
    body: JSON.stringify(body),
    headers: {'Content-Type': 'application/json'},
    method: 'POST',
  })
  const answer = await response.json()
  return answer.error ? fail(answer.error) : answer
}

const sendCode = async (phoneNumber: string, port: number): Promise<string> =>
  (await callAuth(port, 'sendVerificationCode', {phoneNumber})).sessionInfo

/** The signed-in users by phone. They remain when the app is closed, and on iOS even when it is deleted. */
const storedUsers = new Map<string, object>()

const fakeAuth = (app: FirebaseApp, port: number, emit: Emit, isPaused: () => boolean) => {
  const {name} = app
  const client = auth.initializeAuth(app, {persistence: auth.inMemoryPersistence})
  auth.connectAuthEmulator(client, `http://localhost:${port}`, {disableWarnings: true})
  const reportVerification = (type: string, requestKey: string, state: object) =>
    emit('phone_auth_state_changed', {appName, requestKey, state, type})
  const apple = createAppleAccount()
  const requestKeys = new Map<string, string>()
  /** From the last text message that Android has read. */
  let readCredential: auth.PhoneAuthCredential | undefined

  const signIn = (work: Promise<auth.UserCredential>) =>
    work.then(credential => {
      const info = {...auth.getAdditionalUserInfo(credential)}
      return {additionalUserInfo: info, user: describeUser(credential.user)}
    }, fail)
  const current = () => client.currentUser ?? fail({code: 'no-current-user'})
  const phoneCredential = (id: string, code: string) =>
    Object(auth).PhoneAuthCredential._fromVerification(id, code)
  auth.onAuthStateChanged(client, user => {
    if (user) storedUsers.set(name, describeUser(user))
    else storedUsers.delete(name)
  })
  const storedUser = storedUsers.get(name)
  const emitUser = (event: string) => (user: auth.User | null) =>
    emit(event, {appName, authenticated: Boolean(user), user: user && describeUser(user)})

  return {
    addAuthStateListener: () =>
      void auth.onAuthStateChanged(client, emitUser('auth_state_changed')),
    apple,
    addIdTokenListener: () => void auth.onIdTokenChanged(client, emitUser('auth_id_token_changed')),
    fetchSignInMethodsForEmail: (_app: string, email: string) =>
      auth.fetchSignInMethodsForEmail(client, email).catch(fail),
    getConstants: {
      APP_LANGUAGE: {[appName]: 'en'},
      APP_USER: storedUser ? {[appName]: storedUser} : {},
    },
    getIdToken: (_app: string, isForced: boolean) =>
      auth.getIdToken(current(), isForced).catch(fail),
    getIdTokenResult: (_app: string, isForced: boolean) =>
      auth.getIdTokenResult(current(), isForced).then(result => ({...result}), fail),
    isSignInWithEmailLink: async (_app: string, link: string) =>
      auth.isSignInWithEmailLink(client, link),
    reauthenticateWithCredential: (
      ...[, , email, password]: [app: string, provider: string, email: string, password: string]
    ) => {
      const credential = auth.EmailAuthProvider.credential(email, password)
      return signIn(auth.reauthenticateWithCredential(current(), credential))
    },
    reload: () => auth.reload(current()).then(() => describeUser(current()), fail),
    signInAnonymously: () => signIn(auth.signInAnonymously(client)),
    signInWithCustomToken: (_app: string, token: string) =>
      signIn(auth.signInWithCustomToken(client, token)),
    readCode: ({code, sessionInfo}: {code: string; sessionInfo: string}) => {
      readCredential = phoneCredential(sessionInfo, code)
      const state = {code, verificationId: sessionInfo}
      reportVerification('onVerificationComplete', requestKeys.get(sessionInfo) ?? '', state)
    },
    revokeToken: async (_app: string, token: string) => {
      // Firebase's iOS client doesn't call back if nobody is signed in (Auth.swift).
      if (!client.currentUser) return new Promise(() => undefined)
      const idToken = await auth.getIdToken(client.currentUser)
      await callAuth(port, 'revokeToken', {idToken, providerId: 'apple.com', token})
      return apple.revokeToken(token)
    },
    /** Without an id, Android uses the code that it has read. */
    signInWithCredential: (_app: string, _provider: string, id: string | null, code: string) => {
      const credential = id ? phoneCredential(id, code) : readCredential
      return credential
        ? signIn(auth.signInWithCredential(client, credential))
        : fail({code: 'invalid-credential'})
    },
    signInWithEmailLink: (_app: string, email: string, link: string) =>
      signIn(auth.signInWithEmailLink(client, email, link)),
    setLanguageCode: async (_app: string, code: string) => {
      client.languageCode = code
    },
    signOut: () => auth.signOut(client),
    /** Firebase's Node SDK refuses to do this, so this calls its internal methods. */
    updatePhoneNumber: async (_app: string, _provider: string, id: string, code: string) => {
      const user: any = current()
      const link = phoneCredential(id, code)._linkToIdToken(client, await user.getIdToken())
      await user._updateTokensIfNecessary(await link.catch(fail), true)
      return describeUser(user)
    },
    verifyPhoneNumber: (_app: string, phoneNumber: string, requestKey: string) => {
      readCredential = undefined
      sendCode(phoneNumber, port).then(
        verificationId => {
          requestKeys.set(verificationId, requestKey)
          // Android reports nothing if the user has left the app.
          if (!isPaused()) reportVerification('onCodeSent', requestKey, {verificationId})
        },
        error => reportVerification('onVerificationFailed', requestKey, {error: error.userInfo}),
      )
    },
  }
}

const describeSnapshot = (snapshot: database.DataSnapshot) => ({
  childKeys: Object.keys(Object(snapshot.val())),
  childPriorities: {},
  childrenCount: snapshot.size,
  exists: snapshot.exists(),
  hasChildren: snapshot.hasChildren(),
  key: snapshot.key,
  priority: null,
  value: snapshot.val(),
})

const listen = {
  child_added: database.onChildAdded,
  child_changed: database.onChildChanged,
  child_moved: database.onChildMoved,
  child_removed: database.onChildRemoved,
  value: database.onValue,
}

type Listening = {
  eventType: keyof typeof listen
  key: string
  modifiers: Modifier[]
  path: string
  registration: {eventRegistrationKey: string}
}

/** In milliseconds; a minute on real phones. */
export const idleTimeout = 1000

/** In milliseconds: the client's longest pause between attempts to connect. */
export const reconnectDelay = 30_000

/**
 * On Android, the client disconnects when it isn't used. Listeners to `.info` don't count: they report that
 * it is disconnected, and don't make it connect. It doesn't notice either when the phone is online again.
 */
const connectAsOn = (platform: string, client: database.Database) => {
  const isAndroid = platform === 'android'
  const obstacles = new Set<'idle' | 'interrupted' | 'offline' | 'pausing'>()
  const uses = new Set<object>()
  let idleTimer: ReturnType<typeof setTimeout> | undefined
  let pauseTimer: ReturnType<typeof setTimeout> | undefined
  const set = (obstacle: 'idle' | 'interrupted' | 'offline' | 'pausing', isThere: boolean) => {
    if (obstacles.has(obstacle) === isThere) return
    if (isThere) obstacles.add(obstacle)
    else obstacles.delete(obstacle)
    if (obstacles.size > 0) database.goOffline(client)
    else database.goOnline(client)
  }
  const startIdleTimer = () => {
    clearTimeout(idleTimer)
    if (isAndroid) idleTimer = setTimeout(() => set('idle', uses.size === 0), idleTimeout)
  }
  const pause = () => {
    clearTimeout(pauseTimer)
    if (!isAndroid) return
    set('pausing', true)
    pauseTimer = setTimeout(() => set('pausing', false), reconnectDelay)
  }
  return {
    close: () => {
      clearTimeout(idleTimer)
      clearTimeout(pauseTimer)
    },
    interrupt: () => {
      set('interrupted', true)
      set('pausing', false)
    },
    resume: () => set('interrupted', false),
    setOnline: (isOnline: boolean) => {
      if (isOnline) pause()
      set('offline', !isOnline)
    },
    /** The connection was lost while the phone slept. Only iOS notices that when the user returns. */
    wakeUp: pause,
    /** Returns a function that ends the use. */
    startUse: (path: string) => {
      const use = {}
      if (!path.includes('.info')) {
        uses.add(use)
        set('idle', false)
      } else if (!idleTimer) startIdleTimer()
      return () => {
        if (uses.delete(use)) startIdleTimer()
      }
    },
  }
}

const fakeDatabase = (
  client: database.Database,
  port: number,
  emit: Emit,
  {interrupt, resume, startUse}: ReturnType<typeof connectAsOn>,
) => {
  database.connectDatabaseEmulator(client, 'localhost', port)
  const listeners = new Map<string, () => void>()
  const at = (path: string) => database.ref(client, path)
  const narrow = ({key, name, value}: Modifier): database.QueryConstraint => {
    const given = name === 'orderByChild' ? [key] : key === undefined ? [value] : [value, key]
    return Object(database)[name](...given)
  }
  const query = (path: string, modifiers: Modifier[]) =>
    database.query(at(path), ...modifiers.map(narrow))
  const run = <Result>(path: string, work: Promise<Result>) =>
    work.catch(fail).finally(startUse(path))

  return {
    RNFBDatabaseModule: {goOffline: interrupt, goOnline: resume},
    RNFBDatabaseQueryModule: {
      off: (_query: string, key: string) => {
        listeners.get(key)?.()
        listeners.delete(key)
      },
      on: (_app: string, _url: string, request: Listening) => {
        const {eventType, key, modifiers, path, registration} = request
        const sendEvent = (content: object) =>
          emit('database_sync_event', {body: {eventType, key, registration, ...content}})
        const endUse = startUse(path)
        const stop = listen[eventType](
          query(path, modifiers),
          (found: database.DataSnapshot, previousChildName?: string | null) => {
            const snapshot = describeSnapshot(found)
            sendEvent({data: eventType === 'value' ? snapshot : {previousChildName, snapshot}})
          },
          ({message}: Error) => {
            endUse()
            sendEvent({error: {code: 'permission-denied', message}})
          },
        )
        listeners.set(registration.eventRegistrationKey, () => {
          stop()
          endUse()
        })
      },
      /** Waits while offline, and may answer from the cache, unlike the web client's `get`. */
      once: (_app: string, _url: string, path: string, modifiers: Modifier[]) =>
        run(
          path,
          new Promise<database.DataSnapshot>((resolve, reject) => {
            database.onValue(query(path, modifiers), resolve, reject, {onlyOnce: true})
          }).then(describeSnapshot),
        ),
    },
    RNFBDatabaseReferenceModule: {
      remove: (_app: string, _url: string, path: string) => run(path, database.remove(at(path))),
      set: (_app: string, _url: string, path: string, {value}: {value: unknown}) =>
        run(path, database.set(at(path), value)),
      update: (_app: string, _url: string, path: string, {values}: {values: object}) =>
        run(path, database.update(at(path), values)),
    },
  }
}

const fakeStorage = (app: FirebaseApp, port: number, emit: Emit) => {
  const client = storage.getStorage(app)
  storage.connectStorageEmulator(client, 'localhost', port)

  const upload = async (address: string, bytes: Uint8Array, metadata: object, taskId: number) => {
    await storage.uploadBytes(storage.ref(client, address), bytes, metadata).catch(fail)
    const {length} = bytes
    const body = {bytesTransferred: length, metadata: {}, state: 'success', totalBytes: length}
    for (const eventName of ['state_changed', 'upload_success']) {
      emit('storage_event', {appName, body, eventName, taskId})
    }
    return body
  }
  return {
    getDownloadURL: (_app: string, address: string) =>
      storage.getDownloadURL(storage.ref(client, address)).catch(fail),
    putFile: (_app: string, address: string, file: string, metadata: object, taskId: number) =>
      upload(address, Buffer.from(file), metadata, taskId),
  }
}

const fakeFunctions = (app: FirebaseApp, port: number, connection: {isOpen: boolean}) => ({
  httpsCallable: async (
    ...[, region, , , name, {data}, {timeout}]: [
      app: string,
      region: string,
      host: string | null,
      port: number,
      name: string,
      payload: {data: unknown},
      options: {timeout?: number},
    ]
  ) => {
    if (!connection.isOpen)
      fail({code: 'unavailable', message: 'The Internet connection appears to be offline.'})
    const client = getFunctions(app, region)
    connectFunctionsEmulator(client, 'localhost', port)
    const call = httpsCallable(client, name, timeout ? {timeout: timeout * 1000} : {})
    const result = await call(data).catch(fail)
    return {data: result.data}
  },
})

/** `name` identifies the session: the user stays signed in when the app restarts with the same name. */
export const createBackEnd = (
  emit: Emit,
  ports: BackEndPorts,
  name: string,
  platform: string,
  isPaused: () => boolean,
) => {
  const app = initializeApp(options, name)
  const databaseClient = database.getDatabase(app)
  const databaseConnection = connectAsOn(platform, databaseClient)
  const appConfig = {automaticDataCollectionEnabled: true, name: appName}
  const connection = {isOpen: true}
  const {apple, readCode, ...authAnswers} = fakeAuth(app, ports.auth, emit, isPaused)
  const answers: Answers = {
    ...fakeDatabase(databaseClient, ports.database, emit, databaseConnection),
    ExpoAppleAuthentication: apple.answers,
    NativeRNFBTurboFunctions: fakeFunctions(app, ports.functions, connection),
    RNFBAppModule: {
      getConstants: {FIREBASE_RAW_JSON: '{}', NATIVE_FIREBASE_APPS: [{appConfig, options}]},
    },
    RNFBAuthModule: authAnswers,
    RNFBStorageModule: fakeStorage(app, ports.storage, emit),
  }
  return {
    answers,
    apple,
    close: () => {
      databaseConnection.close()
      return deleteApp(app)
    },
    /** Android reads the code from the text message. */
    readCode,
    setOnline: (online: boolean) => {
      connection.isOpen = online
      databaseConnection.setOnline(online)
    },
    wakeUp: databaseConnection.wakeUp,
  }
}
