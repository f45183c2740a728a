import {spawn} from 'node:child_process'
import {once} from 'node:events'
import {mkdtempSync, rmSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
import type {Auth} from 'firebase/auth'
import {get, ref, set} from 'firebase/database'
import {DAY} from './durations.ts'
import {newId} from './ids.ts'
import {startOnFreePorts} from './startOnFreePorts.ts'
import {signInAs, withBackEnd} from './testBackEnd.ts'
import {samplePeople} from './samples/samplePeople.ts'

withBackEnd()

const {leader, member} = samplePeople
const group = 'sample-runners'

let dataFolder = ''
let offset = 0
let endProcess: (signal: 'SIGKILL' | 'SIGTERM') => Promise<void>

const run = async () => {
  const server = spawn(process.execPath, [join(__dirname, 'main.ts')], {
    env: {...process.env, EMULATOR_DATA: dataFolder, EMULATOR_PORT_OFFSET: String(offset)},
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const ended = once(server, 'exit')
  endProcess = async signal => {
    server.kill(signal)
    await ended
  }
  const isRunning = await Promise.race([
    once(server.stdout, 'data').then(() => true),
    ended.then(() => false),
  ])
  if (!isRunning) throw new Error('The back end did not start')
  server.stdout.resume()
}

beforeEach(async () => {
  dataFolder = mkdtempSync(join(tmpdir(), 'emulators-'))
  // Starts and stops a back end to find free ports.
  const {portOffset, stop} = await startOnFreePorts()
  offset = portOffset
  await stop()
  await run()
}, 60_000)
afterEach(async () => {
  await endProcess('SIGKILL')
  rmSync(dataFolder, {recursive: true})
})

it('preserves sessions and data over a restart', async () => {
  const {auth, database} = await signInAs(member.userId, offset)
  const bio = `userSettings/${member.userId}/bio`
  await set(ref(database, bio), 'written last')
  await endProcess('SIGTERM')
  await run()
  await auth.currentUser?.getIdToken(true)
  const other = await signInAs(member.userId, offset)
  expect((await get(ref(other.database, bio))).val()).toBe('written last')
}, 60_000)

const ask = async <Answer>(path: string, body: string | URLSearchParams) => {
  const response = await fetch(`http://127.0.0.1:${5001 + offset}${path}`, {body, method: 'POST'})
  if (!response.ok) throw new Error(`${path}: ${await response.text()}`)
  return (await response.json()) as Answer
}
const read = async <Value>(path: string) =>
  (await ask<{value: Value | null}>('/test/read', JSON.stringify({path}))).value

const createCard = () => {
  const card = {cvc: '123', exp_month: '12', exp_year: '2040', number: '4242424242424242'}
  const fields = Object.entries(card).map(([field, value]) => [`card[${field}]`, value])
  const form = new URLSearchParams(Object.fromEntries(fields) as Record<string, string>)
  return ask<{id: string}>('/v1/payment_methods', form)
}

/** The writes that the back end has acknowledged to a user. */
type Acknowledged = {hasPaid?: true; hasProfile?: true; hasSentMessage?: true; isComing?: true}
type Newcomer = {acknowledged: Acknowledged; auth: Auth; userId: string}

/** A new user saves a bio, pays for an event and sends a message in its chat. */
async function registerNewcomer(eventId: string, newcomers: Newcomer[]) {
  const userId = newId()
  const {auth, call, database} = await signInAs(userId, offset)
  const acknowledged: Acknowledged = {}
  newcomers.push({acknowledged, auth, userId})
  await set(ref(database, `userSettings/${userId}/bio`), userId)
  acknowledged.hasProfile = true
  const {id: paymentMethodId} = await createCard()
  const offer = await call('stripe-createEventPaymentIntent', {
    eventId,
    paymentMethodId,
    registrationTypeId: 'ticket',
  })
  const secret = (offer as {paymentIntentClientSecret: string}).paymentIntentClientSecret
  await ask(
    `/v1/payment_intents/${secret.split('_secret_')[0]}/confirm`,
    new URLSearchParams({client_secret: secret, payment_method: paymentMethodId}),
  )
  Object.assign(acknowledged, {hasPaid: true, isComing: true})
  const message = {content: userId, ownerId: userId}
  await call('chat-sendNewMessage', {message, messageId: userId, threadId: eventId})
  acknowledged.hasSentMessage = true
}

/** Reads which of the newcomers' writes are stored. */
async function readStoredState(eventId: string) {
  type List<Item> = Record<string, Item | undefined>
  const [people, guests, payments, charges, messages] = await Promise.all([
    read<List<{bio?: string}>>('userSettings'),
    read<List<{going?: string}>>(`eventAttendance/v2/${eventId}`),
    read<List<{status?: string}>>(`stripe/eventPayments/${group}/${eventId}`),
    read<List<object>>('stripe/userPayments'),
    read<List<{content?: string}>>(`chatMessages/${eventId}`),
  ])
  return ({userId}: Newcomer) => ({
    chargeCount: Object.keys(charges?.[userId] ?? {}).length,
    hasPaid: payments?.[userId]?.status === 'paid',
    isComing: guests?.[userId]?.going === 'yes',
    hasProfile: people?.[userId]?.bio === userId,
    hasSentMessage: messages?.[userId]?.content === userId,
  })
}

it('preserves every acknowledged write exactly once when the process is killed', async () => {
  // Firebase Auth leaves a 30-second timer running when its connection breaks.
  const {setTimeout: setTimer} = global
  const timers = jest.spyOn(global, 'setTimeout')
  timers.mockImplementation(((run: () => void, time?: number) =>
    setTimer(run, time).unref()) as typeof setTimeout)
  await ask(
    '/test/write',
    JSON.stringify({[`stripe/communityToAccountMap/${group}`]: 'acct_runners'}),
  )
  const host = await signInAs(leader.userId, offset)
  const event = {
    billingCutoffHours: -1,
    communityId: group,
    currency: 'usd',
    name: 'Run',
    registrationTypes: {ticket: {priceInCents: 1000}},
    timestamp: Date.now() + 30 * DAY,
  }
  const eventId = (await host.call('events-createEvent', {event})) as string
  const newcomers: Newcomer[] = []
  for (let round = 0; round < 4; round += 1) {
    let isKilled = false
    const registerNewcomers = async () => {
      while (!isKilled) {
        await registerNewcomer(eventId, newcomers).catch(error => {
          if (!isKilled) throw error
        })
      }
    }
    // Some requests never settle, because their connection breaks.
    await Promise.race([
      Promise.all([registerNewcomers(), registerNewcomers(), registerNewcomers()]),
      new Promise(resolve => setTimer(resolve, 100 + Math.random() * 700)),
    ])
    isKilled = true
    await endProcess('SIGKILL')
    // Copied, because clients repeat unacknowledged writes after the restart.
    const atKill = newcomers.map(({acknowledged, ...newcomer}) => ({
      ...newcomer,
      acknowledged: {...acknowledged},
    }))
    await run()
    const getStored = await readStoredState(eventId)
    for (const newcomer of atKill) {
      const stored = getStored(newcomer)
      expect(stored).toMatchObject(newcomer.acknowledged)
      // An unacknowledged registration is stored completely or not at all.
      const {isComing} = stored
      expect(stored).toMatchObject({chargeCount: isComing ? 1 : 0, hasPaid: isComing})
    }
    // The session is still valid.
    await atKill.at(-1)?.auth.currentUser?.getIdToken(true)
  }
  timers.mockRestore()
}, 120_000)
