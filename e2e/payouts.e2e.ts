import assert from 'node:assert/strict'
import {after, beforeEach, test} from 'node:test'
import type {Page} from 'playwright-core'
import type {GroupPaymentSettings} from '../packages/emulators/src/payments/paymentRecords.ts'
import {addSamples} from '../packages/emulators/src/samples/addSamples.ts'
import {samplePeople} from '../packages/emulators/src/samples/samplePeople.ts'
import {openApp, pressNotification, topControl} from './app.ts'

const app = await openApp()
beforeEach(async () => {
  await app.closePhones()
  await addSamples(app.world)
})
after(() => app.close())

const {leader, visitor} = samplePeople
const group = 'sample-runners'
const settingsPath = `stripe/subscriptions/groupSettings/${group}`

/** Opens the payment provider's page in a new window. */
const openProvider = async (page: Page, text: string) => {
  const provider = page.context().waitForEvent('page')
  await page.getByText(text).click()
  return provider
}

test('a leader links a bank account and sees its verification without reloading', async () => {
  const page = await app.openPhone(`/groupSettings/${group}/payments/bank`, {
    signedInAs: leader.phoneNumber,
  })
  const onboarding = await openProvider(page, 'Link Your Account')
  await onboarding.getByRole('button', {name: 'Finish, still to be verified'}).click()
  await page.getByText('Verification pending.').waitFor()
  await onboarding.waitForURL(url => url.origin === new URL(page.url()).origin)

  const dashboard = await openProvider(page, 'Sample Bank')
  await dashboard.getByRole('button', {name: 'Mark as verified'}).click()
  await page.getByText('Verification pending.').waitFor({state: 'detached'})
})

test('a plan in yen is created only once if the response is lost, and visitors see its price', async () => {
  const page = await app.openPhone(`/groupSettings/${group}/membership/new`, {
    signedInAs: leader.phoneNumber,
  })
  await topControl(page, 'MembershipTierEdit_N_meInput').fill('Supporter')
  await topControl(page, 'MembershipTierEdit_PriceInput').click()
  await topControl(page, 'CurrencySelector_Change').click()
  await topControl(page, 'currency-jpy').click()
  await topControl(page, 'CurrencySelector_Save').click()
  await topControl(page, 'CurrencySelector_Save').waitFor({state: 'detached'})
  await topControl(page, 'MembershipTierEdit_PriceInput').fill('1500')

  app.world.faults.set('api-create:membershipPlan', {code: 'unavailable', isLate: true, times: 1})
  await topControl(page, 'MembershipTierEdit_Save').click()
  await topControl(page, 'MembershipTierEdit_Save').waitFor({state: 'detached'})
  const {membershipPlans = {}} = app.world.database.read<GroupPaymentSettings>(settingsPath) ?? {}
  assert.equal(Object.keys(membershipPlans).length, 1)

  app.world.database.write({
    [`${settingsPath}/active`]: true,
    [`${settingsPath}/membershipType`]: 'required',
  })
  const visitorsPage = await app.openPhone(`/g/${group}`, {signedInAs: visitor.phoneNumber})
  await topControl(visitorsPage, 'start-membership-button').click()
  await visitorsPage.getByText('¥1,500').first().waitFor()
})

test("saving a plan doesn't close a screen that was opened over its form", async () => {
  const page = await app.openPhone('/groupSettings/sample-choir/membership/edit/choir-singer', {
    signedInAs: leader.phoneNumber,
  })
  await topControl(page, 'MembershipTierEdit_N_meInput').fill('Singers')
  app.world.faults.set('api-update:membershipPlan', {code: '', delay: 1000, times: 1})
  await topControl(page, 'MembershipTierEdit_Save').click()
  await pressNotification(page, '/events/sample-tea/sample-moon')
  await topControl(page, 'Event_Name').waitFor()
  const plan = 'stripe/subscriptions/groupSettings/sample-choir/membershipPlans/choir-singer'
  const isSaved = () => app.world.database.read<{name?: string}>(plan)?.name === 'Singers'
  while (!isSaved()) await page.waitForTimeout(100)
  // Enough time for the response to arrive, and for its message to close.
  await page.waitForTimeout(1500)
  await topControl(page, 'Event_Name').click({trial: true})
  await page.goBack()
  await topControl(page, 'MembershipTierEdit_Save').waitFor({state: 'detached'})
})
