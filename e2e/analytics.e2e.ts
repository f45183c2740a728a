import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {Page} from 'playwright-core'
import {samplePeople} from '../packages/emulators/src/samples/samplePeople.ts'
import {openApp} from './app.ts'
import {dispatch, readState} from './store.ts'

type Sent = {
  distinctId?: string
  event?: string
  loggedAt: number
  properties?: Record<string, unknown>
  userId?: string | null
}

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const {leader, visitor} = samplePeople

const readSink = async (name: string): Promise<Sent[]> => {
  const reply = await fetch(`http://localhost:${app.ports.functions}/sinks/${name}`)
  return (await reply.json()).records
}

/** The analytics clients load after the first screen and then send earlier events. */
const waitFor = async (sink: string, isTrue: (sent: Sent[]) => boolean) => {
  const deadline = Date.now() + 60_000
  for (;;) {
    const sent = await readSink(sink)
    if (isTrue(sent)) return sent
    assert.ok(Date.now() < deadline, `${sink} only received ${JSON.stringify(sent)}`)
    await new Promise(resolve => setTimeout(resolve, 100))
  }
}

const signIn = async (page: Page, phoneNumber: string) => {
  await page.getByText('Sign In', {exact: true}).click()
  await page.getByTestId('Login_PhoneNumberInput').fill(phoneNumber.replace('+1', ''))
  await page.getByTestId('Login_PhoneNumberContinueButton').click()
  await page.getByTestId('Login_PhoneNumberVerificationCodeInput-0').fill('123456')
}

test("a visitor's first events arrive in order and with the same installation id", async () => {
  await app.openPhone()
  const sent = await waitFor('mixpanel', all => all.some(({event}) => event === 'ScreenView'))
  assert.equal(sent[0]?.event, 'Performance_NavigatorRendered')
  const times = sent.map(({loggedAt}) => loggedAt)
  assert.deepEqual(times, times.toSorted())
  assert.match(sent[0]?.distinctId ?? '', /^[cdef][\w-]{21}$/)
  assert.equal(new Set(sent.map(({distinctId}) => distinctId)).size, 1)
})

test('events of a second user contain no data of the first one', async () => {
  const page = await app.openPhone()
  await signIn(page, leader.phoneNumber)
  await page.getByRole('tab', {name: 'Members'}).click()
  await page.getByRole('tab', {name: 'Topics'}).click()
  await waitFor('amplitude', all =>
    all.some(({properties, userId}) => userId === leader.userId && properties?.isAdmin === true),
  )
  await dispatch(page, {type: 'auth/UserInitiatedSignOutAction'})
  await page.getByText('Sign In', {exact: true}).waitFor()
  const leftAt = Date.now()

  await signIn(page, visitor.phoneNumber)
  await waitFor('amplitude', all =>
    all.some(({event, userId}) => userId === visitor.userId && event === 'ScreenView'),
  )
  const sent = [...(await readSink('amplitude')), ...(await readSink('mixpanel'))]
  const later = sent.filter(({loggedAt}) => loggedAt >= leftAt)
  assert.ok(later.length > 5)
  const ofTheFirst = /sample-(leader|runners|garden)|Maya|Lindqvist|"isAdmin":true|"memberOrder":\d/
  assert.deepEqual(
    later.filter(record => ofTheFirst.test(JSON.stringify(record))),
    [],
  )

  // An error in a timer opens the error screen and is reported for the second user.
  await page.evaluate(() => {
    setTimeout(() => {
      throw new Error('Error in a timer')
    })
  })
  await page.getByText('Our apologies!').waitFor()
  const [report] = await waitFor('sentry', all => all.length > 0)
  assert.deepEqual(Object(report).user, {anon: false, id: visitor.userId})
})

test('feature flags set by a test replace all those stored on the device', async () => {
  const page = await app.openPhone()
  await page.getByText('Sign In', {exact: true}).waitFor()
  const flag = {flagName: 'InviteCount_UserProfile', value: false}
  await dispatch(page, {payload: flag, type: 'experiments/ExperimentFlagOverridden'})
  await page.addInitScript(() => {
    const given = {disableExperiments: true, flagOverrides: {Topics_CreateFlow: true}}
    Object.assign(Reflect.get(globalThis, 'launchArguments'), given)
  })
  await page.reload()
  await page.getByText('Sign In', {exact: true}).waitFor()
  const {flagOverrides} = await readState<{flagOverrides: object}>(page, 'experiments')
  assert.deepEqual(flagOverrides, {Topics_CreateFlow: true})
})
