import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {Locator, Page} from 'playwright-core'
import {samplePeople} from '../packages/emulators/src/samples/samplePeople.ts'
import {control, openApp, tap} from './app.ts'

const {leader, visitor} = samplePeople

let app: Awaited<ReturnType<typeof openApp>>
/** Answers the garden's questions for new members, which have a test of their own. */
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

/** Presses "Continue" or "Skip" until `end` is visible: the number of steps depends on the user's profile. */
const pressContinueUntil = async (end: Locator) => {
  const page = end.page()
  const next = page.getByRole('button', {name: /^(Continue|Skip)$/}).filter({visible: true})
  for (let tries = 0; tries < 50 && !(await end.isVisible()); tries += 1) {
    // A press fails while a step is saving or has just closed.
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
  await pressContinueUntil(control(page, 'Discovery_CancelInterest'))
}
/** Waits for the welcome flow, which a new member sees before the group's tabs. */
const waitForWelcome = (page: Page) => page.getByText('Join group').waitFor()
const endWelcome = async (page: Page) => {
  const done = control(page, 'NewGroup_CongratsDone')
  await pressContinueUntil(done)
  await tap(done)
}
const request = () => app.world.database.read(`communityProspects/sample-garden/${visitor.userId}`)

test('joining a group opens it immediately, and going back returns to the search', async () => {
  const page = await app.openPhone('/', {signedInAs: visitor.phoneNumber})
  await tap(page.getByText('Harbour Morning Runners').first())
  await tap(control(page, 'Discovery_JoinNow'))
  await waitForWelcome(page)
  await page.goBack()
  await page.getByText('Search by location').waitFor()
  await page.goForward()
  await waitForWelcome(page)
})

test('a join request can be canceled, and both devices update when it is approved', async () => {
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

  // Canceling the request has deleted the answers.
  answerLeaders()
  await askToJoin(page)
  await tap(control(page, 'Discovery_GoToMyProfile'))
  await tap(newcomer)
  await tap(control(leadersPhone, 'Prospect_Approve'))
  await tap(control(leadersPhone, 'Prospect_ApproveConfirm'))
  await tap(control(page, 'Discovery_Congrats_GoToGroup'))
  await waitForWelcome(page)
  await leadersPhone.getByText('Join requests (').waitFor({state: 'detached'})
  await control(leadersPhone, 'Members_FilterInput').fill(visitor.firstName)
  await leadersPhone.getByText('All members (1)').waitFor()

  await endWelcome(page)
  await page.waitForURL('**/topics/sample-garden')
})

test('a leader who goes back while an approval is being saved stays on the list of members', async () => {
  const page = await app.openPhone('/topics/sample-garden', {signedInAs: leader.phoneNumber})
  await tap(control(page, 'GroupNav_Members'))
  await tap(control(page, 'prospects-1'))
  app.world.faults.set('members-approveCommunityProspect', {code: '', delay: 1000, times: 1})
  const approval = page.waitForResponse(/members-approveCommunityProspect/)
  await tap(control(page, 'Prospect_Approve'))
  await tap(control(page, 'Prospect_ApproveConfirm'))
  await tap(control(page, 'UserProfile_Back'))
  await approval
  // Enough time for the list to close, which must not happen.
  await page.waitForTimeout(500)
  await control(page, 'Members_FilterInput').waitFor({timeout: 5000})
})

test('an invitation that arrives during a join request opens after the request was sent', async () => {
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
  // Enough time for the invitation to arrive and open.
  await page.waitForTimeout(1500)
  assert.equal(await answer.inputValue(), 'Ines')
  await control(page, 'PrivateInfo_EmergencyContactPhoneNumber').fill('+12025550133')
  await control(page, 'PrivateInfo_EmergencyContactRelationship').fill('sister')
  await tap(control(page, 'NewMember_PrivateInfo_Next'))
  await page.waitForURL('**/invite/late')
  await control(page, 'Discovery_CancelInterest').waitFor()
  // The request was already pending, so there is no confirmation screen to wait for.
  await page.waitForTimeout(1000)
  await tap(control(page, 'Invite_DeclineInvite'))
  await page.waitForURL('**/g/sample-garden')
})

test("a leader edits the group's appearance", async () => {
  const page = await app.openPhone('/g/sample-runners', {signedInAs: leader.phoneNumber})
  await tap(page.getByRole('button', {name: 'Edit'}))
  await page.getByRole('textbox', {exact: true, name: 'Name'}).fill('Harbour Runners')
  await tap(page.getByRole('button', {exact: true, name: 'Save'}))
  await control(page, 'GroupPage_Title-sample-runners').getByText('Harbour Runners').waitFor()
})
