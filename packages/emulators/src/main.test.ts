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
/** Ends the process at once, or in an orderly way. */
let end: (signal: 'SIGKILL' | 'SIGTERM') => Promise<void>

const run = async () => {
  const server = spawn(process.execPath, [join(__dirname, 'main.ts')], {
    env: {...process.env, EMULATOR_DATA: dataFolder, EMULATOR_PORT_OFFSET: String(offset)},
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const ended = once(server, 'exit')
  end = async signal => {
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
  // Ports that were free a moment ago.
  const {portOffset, stop} = await startOnFreePorts()
  offset = portOffset
  await stop()
  await run()
}, 60_000)
afterEach(async () => {
  await end('SIGKILL')
  rmSync(dataFolder, {recursive: true})
})

it('keeps people signed in and their data when the process is ended and started again', async () => {
  const {auth, database} = await signInAs(member.userId, offset)
  const bio = `userSettings/${member.userId}/bio`
  await set(ref(database, bio), 'written last')
  await end('SIGTERM')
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

/** What a person can have been told, by the part of it that stands in the database. */
type Facts = {hasPaid?: true; isComing?: true; isHeard?: true; isKnown?: true}
type Newcomer = {auth: Auth; told: Facts; userId: string}

/** Somebody new signs up, says who they are, pays for a place and greets the others. */
async function arrive(eventId: string, newcomers: Newcomer[]) {
  const userId = newId()
  const {auth, call, database} = await signInAs(userId, offset)
  const told: Facts = {}
  newcomers.push({auth, told, userId})
  await set(ref(database, `userSettings/${userId}/bio`), userId)
  told.isKnown = true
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
  Object.assign(told, {hasPaid: true, isComing: true})
  const message = {content: userId, ownerId: userId}
  await call('chat-sendNewMessage', {message, messageId: userId, threadId: eventId})
  told.isHeard = true
}

/** What the database knows of each by now. */
async function readFacts(eventId: string) {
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
    isHeard: messages?.[userId]?.content === userId,
    isKnown: people?.[userId]?.bio === userId,
  })
}

it('has all that it acknowledged, once, whenever it is killed', async () => {
  // The sign-in client leaves a timer of half a minute behind when its line breaks.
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
    const comeOneByOne = async () => {
      while (!isKilled) {
        await arrive(eventId, newcomers).catch(error => {
          if (!isKilled) throw error
        })
      }
    }
    // Some wait for a line that never comes back.
    await Promise.race([
      Promise.all([comeOneByOne(), comeOneByOne(), comeOneByOne()]),
      new Promise(resolve => setTimer(resolve, 100 + Math.random() * 700)),
    ])
    isKilled = true
    await end('SIGKILL')
    // Later, clients send again what had no answer.
    const acknowledged = newcomers.map(({told, ...newcomer}) => ({...newcomer, told: {...told}}))
    await run()
    const factsOf = await readFacts(eventId)
    for (const newcomer of acknowledged) {
      const facts = factsOf(newcomer)
      expect(facts).toMatchObject(newcomer.told)
      // Nobody was told of the rest: all of it has happened, or nothing.
      const {isComing} = facts
      expect(facts).toMatchObject({chargeCount: isComing ? 1 : 0, hasPaid: isComing})
    }
    // Still signed in.
    await acknowledged.at(-1)?.auth.currentUser?.getIdToken(true)
  }
  timers.mockRestore()
}, 120_000)
