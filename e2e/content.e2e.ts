import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import {openApp, pressNotification} from './app.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const leader = '+12025550101'
const member = '+12025550102'
const read = <Value>(path: string) => app.world.database.read<Value>(path)

test('a member signs a changed waiver once and can read it afterwards', async () => {
  const group = 'sample-exchange'
  const waiver = `${group}-waiver`
  const summary = `eSignatureSummaries/byUser/sample-member/${waiver}`
  const page = await app.openPhone(`/members/${group}`, {signedInAs: member})
  const box = page.getByTestId('consent-box')
  await box.click()
  // The text changes after the box was checked, so the consent is no longer valid.
  const path = `eSignDocuments/byCommunity/${group}/${waiver}`
  app.world.database.write({[`${path}/body`]: 'Be kind.', [`${path}/version`]: 3})
  await page.getByText('Be kind.').waitFor()
  assert.equal(await box.getAttribute('aria-checked'), 'false')
  await box.click()
  await page.getByTestId('Waiver_Continue').click()
  await page.getByRole('tab', {name: 'Members'}).waitFor()
  const {signatureId, version} = read<{signatureId: string; version: number}>(summary)!
  assert.equal(version, 3)
  assert.equal(read(`eSignatures/${signatureId}/document/body`), 'Be kind.')

  await page.goto(new URL(`/account/groupSettings/${group}`, page.url()).href)
  await page.getByText('My Waiver').click()
  await page.getByText('Be kind.').waitFor()
})

test('a published benefit opens from its notification, and its code is limited to a role', async () => {
  const captain = await app.openPhone('/groupSettings/sample-runners', {signedInAs: member})
  await captain.getByText('Lockers at the pier').waitFor()
  const page = await app.openPhone('/benefits/sample-runners/add', {signedInAs: leader})
  await page.getByTestId('EditBenefit_N_meInput').fill('Dry socks')
  await page.getByLabel('Link', {exact: true}).fill('socks.example.com')
  await page.getByTestId('EditBenefit_Publish').click()
  await page.getByTestId('Benefits_DetailsN_me').getByText('Dry socks').waitFor()
  const benefits = Object.values(
    read<Record<string, {name: string; url: string}>>('benefits') ?? {},
  )
  assert.deepEqual(
    benefits.filter(({name}) => name === 'Dry socks').map(({url}) => url),
    ['https://socks.example.com'],
  )

  // The cached list of benefits is older than this one.
  await captain.getByTestId('TopNav_NotificationCenter').locator('visible=true').click()
  await captain.getByTestId('Inbox_Notification-1').click()
  await captain.getByTestId('Benefits_DetailsN_me').getByText('Dry socks').waitFor()

  const shoes = '/benefits/sample-runners/sample-benefit-shoes'
  await captain.goto(new URL(shoes, captain.url()).href)
  await captain.getByText('PACESETTER').waitFor()
  app.world.database.write({
    'communityRoleMembers/sample-runners/sample-captains/sample-member': null,
  })
  await captain.reload()
  await captain.getByTestId('Benefits_UnlockCode').getByText('Route captains').waitFor()
  assert.equal(await captain.getByText('PACESETTER').count(), 0)
})

test('a benefit that was published behind another screen opens on return', async () => {
  const page = await app.openPhone('/benefits/sample-runners/add', {signedInAs: leader})
  await page.getByTestId('EditBenefit_N_meInput').fill('Warm tea')
  app.world.faults.set('api-create', {code: '', delay: 2000, times: 1})
  await page.getByTestId('EditBenefit_Publish').click()
  await pressNotification(page, '/events/sample-runners/sample-weekly')
  await page.waitForURL('**/sample-weekly')
  const isPublished = () =>
    Object.values(read<Record<string, {name: string}>>('benefits') ?? {}).some(
      ({name}) => name === 'Warm tea',
    )
  while (!isPublished()) await page.waitForTimeout(100)
  // Enough time for the response to arrive.
  await page.waitForTimeout(1000)
  await page.goBack()
  await page.getByTestId('Benefits_DetailsN_me').getByText('Warm tea').waitFor()
})

test('anonymous feedback is stored without the author', async () => {
  const page = await app.openPhone('/account/groupSettings/sample-runners', {signedInAs: member})
  await page.getByTestId('GroupSettings_GiveFeedback').click()
  await page.getByTestId('Feedback_Rating-4').click()
  await page.getByTestId('Feedback_ImprovementForm').fill('More hills')
  await page.getByTestId('Feedback_AnonymousOption').click()
  await page.getByTestId('Feedback_Submit').click()
  await page.getByText('Feedback submitted!').waitFor()
  const all = Object.values(read<Record<string, object>>('communityFeedback/sample-runners') ?? {})
  const stored = all.find(one => 'testimonialText' in one && one.testimonialText === 'More hills')
  assert.ok(stored && !JSON.stringify(stored).includes('sample-member'))
})
