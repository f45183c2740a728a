import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {Page} from 'playwright-core'
import {addSamples} from '../packages/emulators/src/samples/addSamples.ts'
import {samplePeople} from '../packages/emulators/src/samples/samplePeople.ts'
import {control, openApp, pressNotification} from './app.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const {phoneNumber, userId} = samplePeople.visitor

/** Presses a notification, which asks before it discards what was typed. */
const stayDespiteNotification = async (page: Page) => {
  await pressNotification(page, '/directs')
  await page.getByRole('button', {exact: true, name: 'Stay'}).click()
}

/** Completes the welcome flow from the step after the leader's message. */
const finishWelcome = async (page: Page) => {
  await control(page, 'NewMember_StartWithYou_Next').click()
  await page.getByLabel('About Me').filter({visible: true}).fill('Runs slowly')
  await stayDespiteNotification(page)
  await control(page, 'NewMember_AddBackground_Next').click()
  await page.getByPlaceholder('you@zorvi.example').fill('visitor@example.com')
  await stayDespiteNotification(page)
  await control(page, 'NewMember_PrivateInfo_Next').click()
  const done = control(page, 'NewGroup_CongratsDone')
  const skip = page.getByRole('button', {name: 'Skip'}).filter({visible: true})
  // The e2e build always offers to find contacts; other builds only do on iOS and Android.
  const topics = control(page, 'NewMember_TopicsSelection_Next')
  await topics.or(skip).waitFor()
  if (await skip.isVisible()) await skip.click()
  await topics.click()
  await control(page, 'NewMember_EventSelection_Next').click()
  await done.click()
}

test('a new member sees the welcome flow until it is completed, and never again', async () => {
  const greeterPath = `communityMembers/sample-runners/${samplePeople.leader.userId}`
  app.world.database.write({[`${greeterPath}/title`]: 'Founder'})
  const page = await app.openPhone('/g/sample-runners', {signedInAs: phoneNumber})
  await control(page, 'Discovery_JoinNow').click()
  await page.getByText('Founder').waitFor()
  await control(page, 'NewMember_Welcome_Next').click()
  await control(page, 'NewMember_StartWithYou_Next').waitFor()

  // Closing the flow opens the drawer; the same step stays behind it.
  await page.getByRole('button', {name: 'close'}).filter({visible: true}).click()
  await control(page, 'joined-group-sample-runners').waitFor()
  await page.keyboard.press('Escape')
  // A trial click waits until the drawer has closed.
  await control(page, 'NewMember_StartWithYou_Next').click({trial: true})

  await page.reload()
  await control(page, 'NewMember_Welcome_Next').click()
  await finishWelcome(page)
  // Joining opened the members tab; after the welcome flow, the topics tab opens.
  await page.waitForURL('**/topics/sample-runners')
  assert.equal(app.world.database.read(`userSettings/${userId}/bio`), 'Runs slowly')

  await page.reload()
  await page.getByRole('tab', {name: 'Members'}).waitFor()
})

test('a link to an event opens it after the welcome flow, even after a reload', async () => {
  const {phoneNumber: signedInAs, userId: memberId} = samplePeople.member
  const mark = `userSettings/${memberId}/groupSettings/sample-runners/onboardingRequired`
  app.world.database.write({[mark]: 'greeting'})
  const page = await app.openPhone('/events/sample-runners/sample-race', {signedInAs})
  await control(page, 'NewMember_Welcome_Next').waitFor()
  await page.reload()
  await control(page, 'NewMember_Welcome_Next').click()
  await control(page, 'NewGroup_CongratsDone').click()
  await page.getByRole('heading', {name: /Harbour Half Marathon/}).waitFor()
})

test("joining a group from a notification opens the group's tabs after the welcome flow", async () => {
  await app.closePhones()
  await addSamples(app.world)
  const news = {deepLink: '/g/sample-runners', lastModifiedAt: Date.now(), title: 'Come back'}
  app.world.database.write({[`inbox/notifications/${userId}/news`]: news})
  const page = await app.openPhone('/inbox', {signedInAs: phoneNumber})
  await control(page, 'Inbox_Notification-1').click()
  await control(page, 'Discovery_JoinNow').click()
  await control(page, 'NewMember_Welcome_Next').click()
  await finishWelcome(page)
  await page.waitForURL('**/topics/sample-runners')
  await page.getByRole('tab', {name: 'Members'}).click()
})
