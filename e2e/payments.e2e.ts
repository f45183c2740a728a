import assert from 'node:assert/strict'
import {after, beforeEach, test} from 'node:test'
import type {Page} from 'playwright-core'
import type {PaymentRecord} from '../packages/components/src/model/payments/paymentRecords.ts'
import type {Subscription} from '../packages/emulators/src/payments/paymentRecords.ts'
import {addSamples} from '../packages/emulators/src/samples/addSamples.ts'
import {samplePeople} from '../packages/emulators/src/samples/samplePeople.ts'
import {openApp, pressNotification, topControl} from './app.ts'

const app = await openApp()
beforeEach(async () => {
  await app.closePhones()
  await addSamples(app.world)
})
after(() => app.close())

const {supporter, visitor} = samplePeople
const group = 'sample-climbers'

const read = <T>(path: string) => app.world.database.read<T>(path)
const countPayments = () =>
  Object.keys(read<object>(`stripe/userPayments/${visitor.userId}`) ?? {}).length

/** Opens the checkout and saves a card. */
const openCheckout = async (cardNumber: string) => {
  const page = await app.openPhone(`/g/${group}`, {signedInAs: visitor.phoneNumber})
  await topControl(page, 'start-membership-button').click()
  await topControl(page, 'paywall-continue-button').click()
  await topControl(page, 'card-number').fill(cardNumber)
  await topControl(page, 'card-expiry').fill('12/40')
  await topControl(page, 'card-cvc').fill('123')
  await topControl(page, 'PaymentMethod_Save').click()
  return page
}

/** The screen after a purchase. The confirmation before it closes immediately in e2e builds. */
const welcome = (page: Page) => page.getByText('Start with you')

const answerBank = async (page: Page, answer: string) => {
  const bank = page.context().waitForEvent('page')
  await topControl(page, 'payment-authenticate').click()
  await (await bank).getByText(answer).click()
}

test('a visitor buys a membership and sees no paywall afterwards', async () => {
  const page = await openCheckout('4242424242424242')
  await topControl(page, 'paywall-finish-button').click()
  await welcome(page).waitFor()
  await page.reload()
  await welcome(page).waitFor()
  assert.equal(await page.getByText('Start membership').count(), 0)
  assert.equal(countPayments(), 1)
})

test('after the bank has declined a payment, the user can try again', async () => {
  const page = await openCheckout('4000002760003184')
  await answerBank(page, 'Complete authentication')
  await topControl(page, 'paywall-finish-button').click()
  await answerBank(page, 'Fail authentication')
  await topControl(page, 'Paywall_ErrorToast').getByText('Payment failed.').waitFor()
  assert.equal(countPayments(), 0)
  // The button ignores a second press within a second.
  await page.waitForTimeout(1000)
  await topControl(page, 'paywall-finish-button').click()
  await answerBank(page, 'Complete authentication')
  await welcome(page).waitFor()
  assert.equal(countPayments(), 1)
})

test("a purchase fails without a connection and isn't made later", async () => {
  const page = await openCheckout('4242424242424242')
  await topControl(page, 'paywall-finish-button').waitFor()
  await page.context().setOffline(true)
  await topControl(page, 'paywall-finish-button').click()
  // The device can't know whether the request has arrived.
  await page.getByText('see whether your payment went through').waitFor()
  await page.context().setOffline(false)
  await topControl(page, 'paywall-finish-button').click()
  await topControl(page, 'Paywall_ErrorToast').getByText('Payment failed.').waitFor()
  assert.equal(countPayments(), 0)
})

test('a purchase whose response was lost is detected and not made twice', async () => {
  const page = await openCheckout('4242424242424242')
  await page.route('**/stripe-createSubscription', async route => {
    await route.fetch()
    await route.abort()
  })
  await topControl(page, 'paywall-finish-button').click()
  await welcome(page).waitFor()
  assert.equal(countPayments(), 1)
})

test('a refused request for a plan leaves no join request behind', async () => {
  const plan = `stripe/subscriptions/groupSettings/${group}/membershipPlans/climbers-yearly`
  app.world.database.write({[`${plan}/requiresApproval`]: true})
  const page = await app.openPhone(`/g/${group}`, {signedInAs: visitor.phoneNumber})
  await topControl(page, 'start-membership-button').click()
  await page.getByText('Evening climber, a year').click()
  await page.getByText('Request approval').waitFor()
  app.world.deny([['stripe', 'subscriptions', 'membershipPlanRequests']])
  await topControl(page, 'paywall-finish-button').click()
  await topControl(page, 'Paywall_ErrorToast').waitFor()
  assert.equal(read(`userSettings/${visitor.userId}/prospectiveCommunities`), null)
})

test('a member cancels and restores their membership', async () => {
  const path = '/account/groupSettings/sample-choir/membership'
  const page = await app.openPhone(path, {signedInAs: supporter.phoneNumber})
  const fault = {code: 'resource-exhausted', delay: 2000, times: 1}
  app.world.faults.set('stripe-cancelSubscription', fault)
  await topControl(page, 'MyMembership_Cancel').click()
  await topControl(page, 'MyMembership_CancelConfirm').click()
  await pressNotification(page, '/events/sample-tea/sample-moon')
  await topControl(page, 'back-button').click()
  // Neither leaving, nor another group's notification, nor the request for feedback hides that canceling has failed.
  await page.getByRole('button', {name: 'Something went wrong'}).click()
  await page.getByTestId('GroupFeedback_Prompt_Reject').click()

  await topControl(page, 'MyMembership_Cancel').click()
  await topControl(page, 'MyMembership_CancelConfirm').click()
  await page.getByText('End date').waitFor()
  await page.getByText('Canceled').waitFor()
  await topControl(page, 'MyMembership_Restore').click()
  await topControl(page, 'MyMembership_RestoreConfirm').click()
  await page.getByText('Next billing cycle').waitFor()
  const subscription = read<Subscription>(
    `stripe/subscriptions/byGroup/sample-choir/${supporter.userId}`,
  )
  assert.equal(subscription?.cancelAtPeriodEnd, false)
})

test('a notification asks before it discards a dispute, and a user who goes back while it is sent reads that it failed', async () => {
  const {phoneNumber, userId} = supporter
  app.world.database.write({
    [`stripe/incompletePayments/${userId}/due`]: {amountInCents: 1500, id: 'due'},
  })
  app.world.faults.set('stripe-saveDisputedPayment', {code: 'unavailable', delay: 1000})
  const page = await app.openPhone('/account/payments', {signedInAs: phoneNumber})
  await topControl(page, 'dispute-button-1').click()
  await page.getByRole('textbox').fill('I was ill')
  await pressNotification(page, '/topics/sample-choir')
  await page.getByRole('button', {name: "Don't leave"}).click()
  await page.getByRole('button', {name: 'Submit'}).click()
  await topControl(page, 'back-button').click()
  await page.getByRole('button', {name: 'Something went wrong'}).waitFor()
})

test('a member buys an optional membership from the Group tab', async () => {
  const {phoneNumber, userId} = supporter
  const dismissal = `userInteractionsByCommunity/${userId}/sample-tea/SupportingMembership_Dismiss`
  // Otherwise, the same offer would open by itself after a few seconds.
  app.world.database.write({[dismissal]: {count: 1, lastTimestamp: Date.now()}})
  const page = await app.openPhone('/groupSettings/sample-tea', {signedInAs: phoneNumber})
  await topControl(page, 'GroupSettings_StartMembership').click()
  await topControl(page, 'SupportingMembershipPromo_SeeOptions').click()
  await topControl(page, 'membership-tier-2').click()
  await topControl(page, 'paywall-continue-button').click()
  await topControl(page, 'paywall-finish-button').click()
  await topControl(page, 'GroupSettings_StartMembership').waitFor({state: 'hidden'})

  await page.goto(new URL('/account/groupSettings/sample-tea/membership', page.url()).href)
  await page.getByText('¥5,000').waitFor()
  await page.getByText('Active', {exact: true}).waitFor()
  const subscription = read<Subscription>(`stripe/subscriptions/byGroup/sample-tea/${userId}`)
  assert.deepEqual([subscription?.priceId, subscription?.status], ['tea-patron', 'active'])
  const payments = read<Record<string, PaymentRecord>>(`stripe/userPayments/${userId}`) ?? {}
  const prices = Object.values(payments)
    .filter(({communityId}) => communityId === 'sample-tea')
    .map(({amountInCents, currency}) => `${amountInCents} ${currency}`)
  assert.deepEqual(prices, ['5000 jpy'])
})
