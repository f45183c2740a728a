import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {Locator, Page} from 'playwright-core'
import {samplePeople} from '../packages/emulators/src/samples/samplePeople.ts'
import {control, openApp, tap} from './app.ts'

const {leader, visitor} = samplePeople

let app: Awaited<ReturnType<typeof openApp>>
/** What the garden's leaders ask newcomers is filled in by a test of its own. */
const answerLeaders = () =>
  app.world.database.write({
    [`communityMemberPrivateInfo/sample-garden/${visitor.userId}`]: {
      emergencyContactName: 'Ines',
      emergencyContactPhoneNumber: '+12025550104',
      emergencyContactRelationship: 'sister',
    },
    [`userSettings/${visitor.userId}/email`]: 'visitor@example.com',
  })
before(async () => {
  app = await openApp()
  answerLeaders()
})
after(() => app.close())

/** Goes on through a flow, which has as many steps as the person's profile needs. */
const goOnUntil = async (end: Locator) => {
  const page = end.page()
  const next = page.getByRole('button', {name: /^(Continue|Skip)$/}).filter({visible: true})
  for (let tries = 0; tries < 50 && !(await end.isVisible()); tries += 1) {
    // A step that still saves is pressed in vain, and may be gone before it can be pressed again.
    await next
      .first()
      .tap({timeout: 3000})
      .catch(() => undefined)
    await page.waitForTimeout(300)
  }
  await end.waitFor()
}
const askToJoin = async (page: Page) => {
  await tap(control(page, 'Discovery_RequestToJoin'))
  await goOnUntil(control(page, 'Discovery_CancelInterest'))
}
/** A group greets whoever is new before it shows its tabs. */
const isGreeted = (page: Page) => page.getByText('Join group').waitFor()
const endWelcome = async (page: Page) => {
  const done = control(page, 'NewGroup_CongratsDone')
  await goOnUntil(done)
  await tap(done)
}
const request = () => app.world.database.read(`communityProspects/sample-garden/${visitor.userId}`)

test('who joins is in the group at once, and the way back leads to the search', async () => {
  const page = await app.openPhone('/', {signedInAs: visitor.phoneNumber})
  await tap(page.getByText('Harbour Morning Runners').first())
  await tap(control(page, 'Discovery_JoinNow'))
  await isGreeted(page)
  await page.goBack()
  await page.getByText('Search by location').waitFor()
  await page.goForward()
  await isGreeted(page)
})

test('a request can be taken back, and once it is granted both phones know', async () => {
  const leadersPhone = await app.openPhone('/members/sample-garden', {
    signedInAs: leader.phoneNumber,
  })
  const newcomer = leadersPhone.getByRole('button', {name: visitor.firstName})

  const page = await app.openPhone('/g/sample-garden', {signedInAs: visitor.phoneNumber})
  await askToJoin(page)
  await newcomer.getByText('New').waitFor()

  await tap(control(page, 'Discovery_CancelInterest'))
  await tap(page.getByRole('button', {name: 'Cancel request'}).last())
  await control(page, 'Discovery_RequestToJoin').waitFor()
  await newcomer.waitFor({state: 'detached'})
  assert.equal(request(), null)

  // What they had told went with the request.
  answerLeaders()
  await askToJoin(page)
  await tap(control(page, 'Discovery_GoToMyProfile'))
  await tap(newcomer)
  await tap(control(leadersPhone, 'Prospect_Approve'))
  await tap(control(leadersPhone, 'Prospect_ApproveConfirm'))
  await tap(control(page, 'Discovery_Congrats_GoToGroup'))
  await isGreeted(page)
  await leadersPhone.getByText('Join requests (').waitFor({state: 'detached'})
  await control(leadersPhone, 'Members_FilterInput').fill(visitor.firstName)
  await leadersPhone.getByText('All members (1)').waitFor()

  await endWelcome(page)
  await page.waitForURL('**/topics/sample-garden')
})

test('an invitation that arrives while somebody asks to join waits until their request is sent', async () => {
  const {phoneNumber, userId} = samplePeople.supporter
  const page = await app.openPhone('/g/sample-garden', {signedInAs: phoneNumber})
  await tap(control(page, 'Discovery_RequestToJoin'))
  const answer = control(page, 'PrivateInfo_EmergencyContactName')
  await answer.fill('Ines')
  app.world.database.write({
    'invites/personal/late': {
      communityId: 'sample-garden',
      creationTimestamp: Date.now(),
      deeplink: '/g/sample-garden',
      owner: {name: 'Maya', userId: leader.userId},
      source: 'inviteRecommendation',
      type: 'personal',
    },
    [`userSettings/${userId}/personalInviteIds/late`]: true,
  })
  // Long enough for the invitation to arrive and to be opened.
  await page.waitForTimeout(1500)
  assert.equal(await answer.inputValue(), 'Ines')
  await control(page, 'PrivateInfo_EmergencyContactPhoneNumber').fill('+12025550133')
  await control(page, 'PrivateInfo_EmergencyContactRelationship').fill('sister')
  await tap(control(page, 'NewMember_PrivateInfo_Next'))
  await page.waitForURL('**/invite/late')
  await control(page, 'Discovery_CancelInterest').waitFor()
  // It is there already, so nothing celebrates it once more.
  await page.waitForTimeout(1000)
  await tap(control(page, 'Invite_DeclineInvite'))
  await page.waitForURL('**/g/sample-garden')
})

test('leaders change how their group looks', async () => {
  const page = await app.openPhone('/g/sample-runners', {signedInAs: leader.phoneNumber})
  await tap(page.getByRole('button', {name: 'Edit'}))
  await page.getByRole('textbox', {exact: true, name: 'Name'}).fill('Harbour Runners')
  await tap(page.getByRole('button', {exact: true, name: 'Save'}))
  await control(page, 'GroupPage_Title-sample-runners').getByText('Harbour Runners').waitFor()
})
