import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {Page} from 'playwright-core'
import {runFunction} from '../packages/emulators/src/functions/functionsServer.ts'
import {samplePeople} from '../packages/emulators/src/world/samplePeople.ts'
import {openWorld} from './app.ts'

let app: Awaited<ReturnType<typeof openWorld>>
before(async () => {
  app = await openWorld()
})
after(() => app.close())

const {leader, visitor} = samplePeople

const button = (page: Page, testId: string) =>
  page.locator(`[data-testid="${testId}"]`).filter({visible: true})

const askToJoin = async (page: Page) => {
  await button(page, 'Discovery_RequestToJoin').click()
  const next = page.getByRole('button', {name: 'Continue'}).filter({visible: true})
  const sent = button(page, 'Discovery_CancelInterest')
  // The flow has as many steps as the person's profile needs.
  while (!(await sent.isVisible())) {
    if (await next.isEnabled({timeout: 500}).catch(() => false)) await next.click()
    await page.waitForTimeout(200)
  }
}
const request = () => app.world.database.read(`communityProspects/sample-garden/${visitor.userId}`)

const approveRequest = () => {
  const data = {communityId: 'sample-garden', prospectUserId: visitor.userId}
  const {phoneNumber, userId} = leader
  const person = {claims: {}, email: '', isAnonymous: false, phoneNumber, userId}
  const services = {origin: '', person, world: app.world}
  return runFunction('members-approveCommunityProspect', {data}, services)
}

test('a request can be taken back, and once it is granted both phones know', async () => {
  const leadersPhone = await app.openPhone('/members/sample-garden', {
    signedInAs: leader.phoneNumber,
  })
  await button(leadersPhone, 'Members_FilterInput').click()
  await button(leadersPhone, 'Members_FilterInput-input').fill(visitor.firstName)

  const page = await app.openPhone('/g/sample-garden', {signedInAs: visitor.phoneNumber})
  await askToJoin(page)
  assert.notEqual(request(), null)

  await button(page, 'Discovery_CancelInterest').click()
  await page.getByRole('button', {name: 'Cancel request'}).last().click()
  await button(page, 'Discovery_RequestToJoin').waitFor()
  assert.equal(request(), null)
  await assert.rejects(approveRequest(), /no open request/)

  await askToJoin(page)
  assert.equal(await leadersPhone.getByText(visitor.lastName).count(), 0)
  await approveRequest()
  await leadersPhone.getByText(visitor.lastName).waitFor()
  await button(page, 'Discovery_GoToGroup').click()
  await page.waitForURL('**/topics/sample-garden')
})

test('who joins is in the group at once', async () => {
  const page = await app.openPhone('/g/sample-runners', {signedInAs: visitor.phoneNumber})
  await button(page, 'Discovery_JoinNow').click()
  await page.waitForURL('**/members/sample-runners')
})

test('leaders change how their group looks', async () => {
  const page = await app.openPhone('/g/sample-runners', {signedInAs: leader.phoneNumber})
  await page.getByRole('button', {name: 'Edit'}).click()
  await page.getByRole('textbox', {exact: true, name: 'Name'}).fill('Harbour Runners')
  await page.getByRole('button', {exact: true, name: 'Save'}).click()
  await button(page, 'GroupPage_Title-sample-runners').getByText('Harbour Runners').waitFor()
})
