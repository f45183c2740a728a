import assert from 'node:assert/strict'
import {after, beforeEach, test} from 'node:test'
import type {Page} from 'playwright-core'
import type {
  MembershipStatus,
  Subscription,
} from '../packages/emulators/src/payments/paymentRecords.ts'
import {processDueMemberships} from '../packages/emulators/src/payments/processMemberships.ts'
import {addSamples} from '../packages/emulators/src/samples/addSamples.ts'
import {samplePeople} from '../packages/emulators/src/samples/samplePeople.ts'
import {openApp, pressNotification, topControl} from './app.ts'

const app = await openApp()
beforeEach(async () => {
  await app.closePhones()
  addSamples(app.world)
})
after(() => app.close())

const {leader, member, supporter} = samplePeople
const [runners, choir] = ['sample-runners', 'sample-choir']

const read = <T>(path: string) => app.world.database.read<T>(path)
const openAsLeader = (path: string) => app.openPhone(path, {signedInAs: leader.phoneNumber})

const makePlan = async (page: Page, name: string, price: string) => {
  await topControl(page, 'MembershipTierEdit_AddTier').click()
  await topControl(page, 'MembershipTierEdit_N_meInput').fill(name)
  await topControl(page, 'MembershipTierEdit_PriceInput').fill(price)
  await topControl(page, 'MembershipTierEdit_Save').click()
  await page.getByText(name).last().waitFor()
}

test("launching paid membership starts free trials, and saving again doesn't change them", async () => {
  app.world.database.write({
    [`communityProfiles/${runners}/presentmentCurrency`]: 'usd',
    [`stripe/communityToAccountMap/${runners}`]: `acct_${choir}`,
  })
  const page = await openAsLeader(`/groupSettings/${runners}/membership`)
  await makePlan(page, 'Pier runner', '9')
  await topControl(page, 'PaidMembershipType_Open').click()
  await topControl(page, 'PaidMembershipType_DuesRequired').click()
  await topControl(page, 'PaidMembershipType_SetFreeTrial').click()
  await topControl(page, 'PaidMembershipType_FreeTrialDurationInput').fill('7')
  await topControl(page, 'MembershipGroupSettings_Launch').click()
  await topControl(page, 'MembershipGroupSettings_LaunchConfirm').click()
  await topControl(page, 'MembershipGroupSettings_LaunchComplete').waitFor()

  const path = `stripe/subscriptions/membershipStatus/${runners}/${member.userId}`
  const trialEnd = read<MembershipStatus>(path)?.currentPeriodEndTimestamp ?? 0
  assert.equal(Math.round((trialEnd - Date.now()) / (24 * 60 * 60 * 1000)), 7)
  const membersPhone = await app.openPhone(`/account/groupSettings/${runners}/membership`, {
    signedInAs: member.phoneNumber,
  })
  await membersPhone.getByText('Your free trial lasts until').waitFor()

  await page.goto(new URL(`/groupSettings/${runners}/membership`, page.url()).href)
  await topControl(page, 'MembershipGroupSettings_Save').click()
  await topControl(page, 'MembershipGroupSettings_Save').waitFor({state: 'detached'})
  assert.equal(read<MembershipStatus>(path)?.currentPeriodEndTimestamp, trialEnd)
})

test('members are moved to a new price for their next period, and the old plan can be deleted', async () => {
  const page = await openAsLeader(`/groupSettings/${choir}/membership`)
  await makePlan(page, 'Singer 2027', '15')

  await topControl(page, 'membership-tier-visible-1').click()
  await topControl(page, 'view-membership-tier-button').click()
  const ticks = page.getByRole('checkbox')
  await ticks.first().waitFor()
  for (const tick of await ticks.all()) await tick.click()
  const move = async () => {
    await page.getByRole('button', {exact: true, name: 'move'}).last().click()
    await page.getByRole('button', {name: 'Singer 2027'}).last().click()
    await topControl(page, 'MembershipTierRequest_MoveToTier').click()
  }
  await page.context().setOffline(true)
  await move()
  await page.getByText('Something went wrong').waitFor()
  await page.getByRole('button', {exact: true, name: 'OK'}).click()
  await page.context().setOffline(false)
  // Enough time for the failed request to be sent again, which must not happen.
  await page.waitForTimeout(3000)
  const subscription = () =>
    read<Subscription>(`stripe/subscriptions/byGroup/${choir}/${supporter.userId}`)
  assert.equal(subscription()?.nextPeriodPriceId, undefined)

  await move()
  await page.getByText('MEMBERS (0)').waitFor()
  await topControl(page, 'back-button').click()
  const deletePlan = async () => {
    await topControl(page, 'membership-tier-visible-1').click()
    await topControl(page, 'MembershipTierAdmin_Delete').click()
  }
  app.world.faults.set('stripe-deleteMembershipTier', {code: 'permission-denied', delay: 1000})
  await deletePlan()
  await topControl(page, 'MembershipTierEdit_Back').click()
  // Leaving doesn't hide that deleting has failed.
  await page.getByText('Failed to delete membership plan').waitFor()
  await page.getByRole('button', {exact: true, name: 'OK'}).click()
  app.world.faults.set('stripe-deleteMembershipTier', {code: '', delay: 1000})
  await topControl(page, 'PaidMembershipType_SetFreeTrial').click()
  await deletePlan()
  await topControl(page, 'MembershipTierEdit_Back').click()
  await topControl(page, 'membership-tier-visible-1').getByText('Soloist').waitFor()
  // Enough time for the screen to close, which must not happen before the user has answered.
  await page.waitForTimeout(500)
  await topControl(page, 'MembershipTierEdit_Discard').click()
  app.world.faults.clear()

  const payersPhone = await app.openPhone(`/account/groupSettings/${choir}/membership`, {
    signedInAs: supporter.phoneNumber,
  })
  await payersPhone.getByText('Switching to').waitFor()
  await payersPhone.getByText('Singer 2027').waitFor()
  const end = subscription()?.currentPeriodEndTimestamp
  // The second run must not charge the period again.
  processDueMemberships(app.world, end)
  processDueMemberships(app.world, end)
  await payersPhone.getByText('Switching to').waitFor({state: 'detached'})
  const payments = read<Record<string, {amountInCents: number}>>(
    `stripe/userPayments/${supporter.userId}`,
  )
  assert.deepEqual(
    Object.values(payments ?? {}).map(({amountInCents}) => amountInCents),
    [1200, 1500],
  )
})

test('a link to another group first offers to save the settings, and they are saved in the right group', async () => {
  const page = await openAsLeader(`/groupSettings/${choir}/membership`)
  await topControl(page, 'PaidMembershipType_FreeTrialDurationInput').fill('21')
  await page.evaluate(() => {
    history.pushState(null, '', '/groupSettings/sample-garden/links')
    dispatchEvent(new PopStateEvent('popstate'))
  })
  await topControl(page, 'MembershipTierEdit_ConfirmSave').click()
  await page.getByLabel('Group email address').waitFor()
  const trialOf = (groupId: string) =>
    read<number>(`stripe/subscriptions/groupSettings/${groupId}/freeTrialNumDays`)
  assert.deepEqual([choir, 'sample-garden'].map(trialOf), [21, null])
})

test('unsaved settings are asked about in another tab too, and saving after staying goes back as usual', async () => {
  const page = await openAsLeader(`/groupSettings/${choir}/membership`)
  await topControl(page, 'PaidMembershipType_FreeTrialDurationInput').fill('21')
  await pressNotification(page, '/events/sample-garden/sample-collab')
  await page.getByRole('heading', {name: 'Discard changes?'}).waitFor()
  await page.keyboard.press('Escape')
  await topControl(page, 'MembershipGroupSettings_Save').click()
  await page.waitForURL(`**/groupSettings/${choir}/admin`)

  const typePath = `stripe/subscriptions/groupSettings/${choir}/membershipType`
  app.world.database.write({[typePath]: 'supporting'})
  await page.goto(new URL(`/groupSettings/${choir}/membership`, page.url()).href)
  await topControl(page, 'PaidMembershipType_Open').click()
  await topControl(page, 'PaidMembershipType_DuesRequired').click()
  await pressNotification(page, `/members/${choir}`)
  const saveWhileLeaving = async () => {
    await topControl(page, 'drawer-button').click()
    await topControl(page, 'discover-groups-button').click()
    await topControl(page, 'MembershipTierEdit_ConfirmSave').click()
  }
  await saveWhileLeaving()
  await page.getByRole('button', {name: 'Cancel'}).click()
  await saveWhileLeaving()
  await topControl(page, 'MembershipGroupSettings_LaunchConfirm').click()
  await page.waitForURL('**/g')
  assert.equal(read(typePath), 'required')
})
