import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import {samplePeople} from '../packages/emulators/src/samples/samplePeople.ts'
import {openApp, pressNotification} from './app.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const leader = '+12025550101'

test('a new password works from then on, and signs out other devices', async () => {
  const other = await app.openPhone('/', {signedInAs: leader})
  await other.getByRole('tab', {name: 'Members'}).waitFor()
  const page = await app.openPhone('/account/auth/password', {signedInAs: leader})
  const change = async (current: string) => {
    await page.getByLabel('Current').fill(current)
    await page.getByLabel('New', {exact: true}).fill('harbour-lights')
    await page.getByLabel('Confirm new').fill('harbour-lights')
    await page.getByText('Save', {exact: true}).click()
  }
  await change('not-my-password')
  await page.getByText('Wrong password').waitFor()
  const account = app.world.accounts.findByPhoneNumber(leader)!
  assert.ok(app.world.accounts.hasPassword(account, 'sample-password'))
  // The button ignores a second press within a second.
  await page.waitForTimeout(1000)
  await change('sample-password')
  await page.getByText('Password successfully updated').waitFor()
  assert.ok(app.world.accounts.hasPassword(account, 'harbour-lights'))

  await other.getByText('Sign In', {exact: true}).waitFor()
  // The device that stays signed in still gets notifications.
  const devices = () => Object.keys(app.world.database.read('userDevices/sample-leader') ?? {})
  while (devices().length === 0) await page.waitForTimeout(100)
  assert.equal(devices().length, 1)
})

test('a new e-mail address works once its code is entered, even after a restart, and a mistyped one never does', async () => {
  const page = await app.openPhone('/account/auth/login', {signedInAs: leader})
  const account = app.world.accounts.findByPhoneNumber(leader)!
  app.world.accounts.setPassword(account, 'sample-password')
  const code = page.getByLabel('Verification code').last()
  const ask = async (email: string) => {
    await page.getByTestId('ChangeLogin_NewEmail').fill(email)
    await page.getByTestId('ChangeLogin_ConfirmNewEmail').fill(email)
    await page.getByTestId('ChangeLogin_Password').fill('sample-password')
    await page.getByTestId('ChangeLogin_Save').click()
    await page.getByText('Until then, you sign in with leader@example.com.').waitFor()
  }
  await ask('maja@example.com')
  await page.getByText('Start over').click()
  await code.waitFor({state: 'detached'})
  // The button ignores a second press within a second.
  await page.waitForTimeout(1000)
  await ask('maya@example.com')
  await page.reload()
  await code.fill(app.world.accounts.mails.at(-1)?.verificationCode ?? '')
  assert.equal(account.email, 'leader@example.com')
  await page.getByText('Next', {exact: true}).click()
  await page.getByText('You now sign in with maya@example.com.').waitFor()
  assert.equal(account.email, 'maya@example.com')
})

test("a member who hasn't answered a group's questions can still open its settings and leave", async () => {
  const userId = 'sample-leader'
  const garden = 'sample-garden'
  app.world.database.write({[`communityMemberPrivateInfo/${garden}/${userId}`]: null})
  const page = await app.openPhone('/account', {signedInAs: leader})
  await page.getByRole('button', {name: /Group Settings: Mill Lane/}).click()
  await page.getByTestId('GroupSettings_LeaveGroup').click()
  await page.getByTestId('GroupSettings_LeaveGroupConfirm').click()
  await page.waitForURL(/\/account$/)
  assert.equal(app.world.database.read(`communityMembers/${garden}/${userId}`), null)
  const leaders = app.world.database.read(`communityProfiles/${garden}/leadUserIds`)
  assert.equal(Object.keys(leaders ?? {}).length, 1)
})

test('adding a phone number returns to the login settings', async () => {
  const page = await app.openPhone('/account/auth', {signedInAs: leader})
  await page.getByTestId('AccountSettings_PhoneNumber').click()
  await page.getByTestId('PhoneVerification_PhoneInput').fill('2025550188')
  await page.getByTestId('PhoneVerification_PhoneSubmit').click()
  const code = page.getByTestId('PhoneVerification_CodeInput-0')
  await code.waitFor()
  await code.fill(app.world.accounts.texts.at(-1)?.code ?? '')
  await page.getByTestId('PhoneVerification_SuccessSubmit').click()
  await page.getByText('+12025550188').waitFor()
  assert.equal(app.world.accounts.findByPhoneNumber('+12025550188')?.userId, 'sample-leader')
})

test('new questions of a group wait until the member has finished their task', async () => {
  const page = await app.openPhone('/events/sample-runners/sample-weekly', {
    signedInAs: '+12025550102',
  })
  const questions = 'communityProfiles/sample-runners/newMemberSettings'
  const ask = async () => {
    app.world.database.write({[questions]: {birthDate: true}})
    // Enough time for the questions to arrive and open.
    await page.waitForTimeout(1500)
  }

  await page.getByTestId('Event_RsvpButton').click()
  await page.getByTestId('Event_Rsvp_Interested').waitFor()
  await ask()
  await page.getByTestId('Event_Rsvp_Interested').click()
  app.world.database.write({[questions]: null})

  await page.goto(new URL('/topics/sample-runners', page.url()).href)
  await page.getByTestId('TopNav_MyAccount').filter({visible: true}).click()
  await page.getByTestId('UserProfile_Edit').click()
  const words = page.getByTestId('MyProfile_AboutMeInput')
  await words.fill('Runs before breakfast')
  await ask()
  assert.equal(await words.inputValue(), 'Runs before breakfast')
  await page.getByTestId('MyProfile_Save').click()
  await words.waitFor({state: 'detached'})
  assert.equal(app.world.database.read('userSettings/sample-member/bio'), 'Runs before breakfast')

  const answers = 'communityMemberPrivateInfo/sample-runners/sample-member'
  app.world.database.write({[answers]: {birthDate: '1985-02-03'}})
  await page.goto(new URL('/account/groupSettings/sample-runners/privateInfo', page.url()).href)
  await page.getByTestId('PrivateInfo_BirthYear').fill('1977')
  app.world.database.write({[`${questions}/customQuestions`]: {size: 'Shoe size?'}})
  await page.getByLabel('Shoe size?').fill('42')
  await page.getByTestId('PrivateInfo_Save').click()
  await page.getByTestId('PrivateInfo_Save').waitFor({state: 'detached'})
  assert.equal(app.world.database.read(`${answers}/birthDate`), '1977-02-03')
  app.world.database.write({[questions]: null})
})

test('the form for new questions closes once the member answers them on another device', async () => {
  const questions = 'communityProfiles/sample-runners/newMemberSettings'
  app.world.database.write({[questions]: {emergencyContact: true}})
  const page = await app.openPhone('/topics/sample-runners', {signedInAs: '+12025550102'})
  await page.getByTestId('PrivateInfo_EmergencyContactName').waitFor()
  app.world.database.write({
    'communityMemberPrivateInfo/sample-runners/sample-member': {
      emergencyContactName: 'Yuki Morita',
      emergencyContactPhoneNumber: '+12025550133',
      emergencyContactRelationship: 'sister',
    },
  })
  await page.getByTestId('topic-announcements-1').waitFor()
  app.world.database.write({[questions]: null})
})

test('a member hides a group on their public profile', async () => {
  const page = await app.openPhone('/account/groupSettings/sample-runners/profile', {
    signedInAs: '+12025550102',
  })
  const isShown = () => app.world.database.read('userProfiles/sample-member/groups/sample-runners')
  assert.equal(isShown(), true)
  await page.getByRole('switch', {name: 'Group Visibility'}).click()
  await page.getByTestId('MyProfile_Save').click()
  await page.getByText('is hidden on your profile').waitFor()
  await page.getByTestId('MyProfile_Save').waitFor({state: 'detached'})
  assert.equal(isShown(), null)
})

test('going back from the settings of another group opens the waiver of that group', async () => {
  const page = await app.openPhone('/topics/sample-runners', {signedInAs: '+12025550102'})
  await page.getByTestId('TopNav_MyAccount').filter({visible: true}).click()
  await page.getByRole('button', {name: 'Group Settings: 日曜ことば交換会'}).click()
  await page.getByTestId('edit-profile').waitFor()
  await page.getByTestId('back-button').filter({visible: true}).click()
  await page.getByTestId('UserProfile_Back').filter({visible: true}).click()
  await page.getByTestId('Waiver_Continue').waitFor()
})

test('members who pay nothing any more are not told of a paid membership when they leave', async () => {
  const {phoneNumber, userId} = samplePeople.supporter
  const choir = 'sample-choir'
  const payments = 'stripe/subscriptions'
  const {database} = app.world
  const {id} = database.read<{id: string}>(`${payments}/byGroup/${choir}/${userId}`) ?? {}
  database.write({
    [`${payments}/byGroup/${choir}/${userId}/status`]: 'canceled',
    [`${payments}/byUser/${userId}/${id}/status`]: 'canceled',
    [`${payments}/membershipStatus/${choir}/${userId}/status`]: 'canceled_unpaid',
  })
  // This role exempts from fees.
  database.write({[`communityRoleMembers/${choir}/sample-accompanists/${userId}`]: true})
  const page = await app.openPhone(`/account/groupSettings/${choir}`, {signedInAs: phoneNumber})
  await page.getByTestId('GroupSettings_LeaveGroup').click()
  // Until it is enabled, the dialog is still loading the subscription.
  await page.getByRole('button', {disabled: false, exact: true, name: 'Leave group'}).waitFor()
  assert.ok(await page.getByText('Leave group?').isVisible())
})

test('before leaving, members read that registrations stay, unless the event is private or canceled', async () => {
  const {phoneNumber, userId} = samplePeople.member
  const pathOf = (eventId: string) => `eventAttendance/v2/${eventId}/${userId}`
  const readsThatPlacesStay = async () => {
    const path = '/account/groupSettings/sample-runners'
    const page = await app.openPhone(path, {signedInAs: phoneNumber})
    await page.getByTestId('GroupSettings_LeaveGroup').click()
    // Until it is enabled, the dialog is still loading the events.
    await page.getByRole('button', {disabled: false, exact: true, name: 'Leave group'}).waitFor()
    return page.getByText('Your registrations for its events stay valid').isVisible()
  }
  app.world.database.write({
    [`communityRoleMembers/sample-runners/sample-captains/${userId}`]: true,
    [pathOf('sample-canceled')]: {going: 'yes'},
    [pathOf('sample-now')]: null,
    [pathOf('sample-private')]: {going: 'yes'},
  })
  assert.equal(await readsThatPlacesStay(), false)
  app.world.database.write({[pathOf('sample-weekly')]: {going: 'yes'}})
  assert.equal(await readsThatPlacesStay(), true)
})

test('a notification that the user presses while leaving a group stays open', async () => {
  const {phoneNumber} = samplePeople.supporter
  const page = await app.openPhone('/account/groupSettings/sample-tea', {signedInAs: phoneNumber})
  app.world.faults.set('api-remove', {code: '', delay: 2000, times: 1})
  await page.getByTestId('GroupSettings_LeaveGroup').click()
  const response = page.waitForResponse(/api-remove/)
  await page.getByTestId('GroupSettings_LeaveGroupConfirm').click()
  await pressNotification(page, '/directs')
  await response
  await page.waitForTimeout(500)
  assert.match(page.url(), /\/directs$/)
})

test('leaving the last group stays on the account screen', async () => {
  const page = await app.openPhone('/account', {signedInAs: '+12025550102'})
  for (const group of ['Harbour Morning Runners', '日曜ことば交換会']) {
    await page.getByRole('button', {name: `Group Settings: ${group}`}).click()
    await page.getByTestId('GroupSettings_LeaveGroup').click()
    await page.getByTestId('GroupSettings_LeaveGroupConfirm').click()
  }
  // Users who still have another group aren't asked.
  await page.getByTestId('GroupFeedback_Prompt_Reject').click()
  await page.getByText('My Private Groups').waitFor()
  assert.match(page.url(), /\/account$/)
})

test("deleting the account signs out and deletes the user's records", async () => {
  const {phoneNumber, userId} = samplePeople.supporter
  const page = await app.openPhone('/account/auth', {signedInAs: phoneNumber})
  await page.getByRole('button', {name: 'Delete Account'}).click()
  await page.getByRole('textbox', {name: 'Permanently delete account?'}).fill('DELETE')
  await page.getByRole('button', {exact: true, name: 'Delete'}).click()
  const signIn = page.getByText('Sign In', {exact: true})
  await signIn.waitFor()
  assert.equal(app.world.accounts.get(userId), undefined)
  for (const list of ['userProfiles', 'userSettings', 'communityMembers/sample-choir']) {
    assert.equal(app.world.database.read(`${list}/${userId}`), null)
  }
  await page.reload()
  await signIn.waitFor()
})
