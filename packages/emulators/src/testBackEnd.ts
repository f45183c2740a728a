import {deleteApp, initializeApp, setLogLevel} from 'firebase/app'
import type {FirebaseApp} from 'firebase/app'
import {
  connectAuthEmulator,
  inMemoryPersistence,
  initializeAuth,
  signInWithCustomToken,
  signOut,
} from 'firebase/auth'
import type {Auth} from 'firebase/auth'
import {
  connectDatabaseEmulator,
  getDatabase,
  goOffline,
  onValue,
  query,
  ref,
} from 'firebase/database'
import type {Database, QueryConstraint} from 'firebase/database'
import {connectFunctionsEmulator, getFunctions, httpsCallable} from 'firebase/functions'
import {startEmulators} from './startEmulators.ts'
import type {EmulatorOptions} from './startEmulators.ts'
import {copySamples} from './testWorld.ts'

export type Client = {
  app: FirebaseApp
  auth: Auth
  call: (name: string, payload?: Record<string, unknown>) => Promise<unknown>
  database: Database
}

export let emulators: Awaited<ReturnType<typeof startEmulators>>
let clients: Client[] = []

export const start = async (options: EmulatorOptions = {}) => {
  emulators = await startEmulators({fill: copySamples, portOffset: 'any', ...options})
}

/** Starts a back end for each test of a file; Firebase clients can connect to it. */
export const withBackEnd = () => {
  beforeAll(() => setLogLevel('error'))
  beforeEach(() => start())
  afterEach(async () => {
    for (const {app, auth, database} of clients) {
      // Signing out stops the client's token refresh timer, which would keep Jest running.
      await signOut(auth)
      goOffline(database)
      await deleteApp(app)
    }
    clients = []
    await emulators.stop()
  })
}

export const post = async (path: string, body: unknown) => {
  const response = await fetch(`http://127.0.0.1:${emulators.ports.functions}${path}`, {
    body: typeof body === 'string' ? body : JSON.stringify(body),
    method: 'POST',
  })
  const answer = (await response.json()) as {
    error?: {message: string}
    localId?: string
    sessionInfo?: string
  }
  return {body: answer, status: response.status}
}

export const connect = (portOffset?: number): Client => {
  const ports =
    portOffset === undefined
      ? emulators.ports
      : {auth: 9099 + portOffset, database: 9000 + portOffset, functions: 5001 + portOffset}
  const app = initializeApp(
    {apiKey: 'local', projectId: 'demo-zorvi', storageBucket: 'local'},
    `client-${Math.random()}`,
  )
  const auth = initializeAuth(app, {persistence: inMemoryPersistence})
  connectAuthEmulator(auth, `http://127.0.0.1:${ports.auth}`, {disableWarnings: true})
  const database = getDatabase(app)
  connectDatabaseEmulator(database, '127.0.0.1', ports.database)
  const functions = getFunctions(app)
  connectFunctionsEmulator(functions, '127.0.0.1', ports.functions)
  const client = {
    app,
    auth,
    call: async (name: string, payload: Record<string, unknown> = {}) =>
      (await httpsCallable(functions, name)(payload)).data,
    database,
  }
  clients.push(client)
  return client
}

export const signInAs = async (userId: string, portOffset?: number) => {
  const client = connect(portOffset)
  await signInWithCustomToken(client.auth, JSON.stringify({uid: userId}))
  return client
}

/** Collects the values and errors of a listener. `until` waits for a condition. */
export const listenTo = (database: Database, path: string, ...constraints: QueryConstraint[]) => {
  const values: unknown[] = []
  const errors: string[] = []
  let wake = () => {}
  onValue(
    query(ref(database, path), ...constraints),
    snapshot => {
      values.push(snapshot.val())
      wake()
    },
    error => {
      errors.push('code' in error ? String(error.code) : error.message)
      wake()
    },
  )
  const until = async (isReached: () => boolean) => {
    while (!isReached()) await new Promise<void>(resolve => (wake = resolve))
  }
  return {errors, until, values}
}
