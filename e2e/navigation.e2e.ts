import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {Page} from 'playwright-core'
import {DAY} from '../packages/emulators/src/durations.ts'
import {joinGroup, leaveGroup} from '../packages/emulators/src/records/groupMembers.ts'
import {addSamples} from '../packages/emulators/src/samples/addSamples.ts'
import {samplePeople} from '../packages/emulators/src/samples/samplePeople.ts'
import {control, openApp, pressNotification} from './app.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const {email, password} = samplePeople.leader

const signInLink = (redirect: string) =>
  `/signin?${new URLSearchParams({email, password, redirect})}`

test("an event of a group that the user hasn't joined has the group's page behind it", async () => {
  const page = await app.openPhone(signInLink('/events/unknown-group/some-event'))
  await page.waitForURL('**/events/unknown-group/some-event')
  await control(page, 'Event_Back').click()
  await page.waitForURL('**/g/unknown-group')
})

test('an event page hides the tabs, and switching to another group opens its topics', async () => {
  const page = await app.openPhone(signInLink('/events/sample-garden'))
  await page.waitForURL('**/events/sample-garden')
  await control(page, 'GroupNav_Events').waitFor()
  await page.goto(new URL('/events/sample-garden/some-event', page.url()).href)
  await control(page, 'Event_Back').waitFor()
  assert.equal(await control(page, 'GroupNav_Events').count(), 0)
  await control(page, 'Event_Back').click()
  const otherGroup = control(page, 'joined-group-sample-runners')
  await control(page, 'drawer-button').click()
  // On a new device, the groups' names load when the drawer opens.
  const groups = page.getByTestId(/^joined-group/)
  await groups.nth(2).waitFor()
  assert.match((await groups.allInnerTexts()).join(), /^Harbour.*,Lantern.*,Mill/)
  // Waits until the drawer has the focus, and so its entry in the browser history.
  await page.locator('[role=dialog]:focus').waitFor()
  await page.goBack()
  await otherGroup.waitFor({state: 'hidden'})
  assert.equal(new URL(page.url()).pathname, '/events/sample-garden')
  await control(page, 'drawer-button').click()
  await otherGroup.click()
  await page.waitForURL('**/topics/sample-runners')
})

test("after opening a top-level screen by a link, going back opens the user's groups", async () => {
  const page = await app.openPhone(signInLink('/referZorvi'))
  await page.waitForURL('**/referZorvi')
  await page.reload()
  await control(page, 'back-button').click()
  await control(page, 'joined-group-sample-runners').waitFor()
})

test("going back from an invalid link leaves the app's page", async () => {
  const page = await app.openPhone('/account', {signedInAs: samplePeople.leader.phoneNumber})
  await page.goto(new URL('/nowhere', page.url()).href)
  await control(page, 'GroupNav_Topics').waitFor()
  await page.goBack()
  await control(page, 'MyAccount_Settings').waitFor()
})

test("a link to a leader's screen waits until the user's role is known", async () => {
  const path = '/groupSettings/sample-runners/roles'
  const leaders = await app.openPhone(path, {signedInAs: samplePeople.leader.phoneNumber})
  await control(leaders, 'back-button').waitFor()
  assert.equal(new URL(leaders.url()).pathname, path)
  const members = await app.openPhone(path, {signedInAs: samplePeople.member.phoneNumber})
  await members.waitForURL('**/groupSettings/sample-runners')
})

test('keyboard focus moves to a screen that opens, and returns when the user goes back', async () => {
  const page = await app.openPhone('/g', {signedInAs: samplePeople.leader.phoneNumber})
  const bell = control(page, 'TopNav_NotificationCenter')
  await bell.press('Enter')
  await page.waitForURL('**/inbox')
  await page.locator('main:focus').waitFor()
  await page.waitForFunction(() => document.title.startsWith('Activity'))
  await control(page, 'back-button').press('Enter')
  await page.waitForURL('**/g')
  await page.locator('[data-testid="TopNav_NotificationCenter"]:focus').waitFor()
})

test("a double click on the notification button opens one inbox, and the browser's back and forward buttons work", async () => {
  const page = await app.openPhone(signInLink('/g'))
  await page.waitForURL('**/g')
  await control(page, 'TopNav_NotificationCenter').dblclick()
  await page.waitForURL('**/inbox')
  await page.goBack()
  await page.waitForURL('**/g')
  await page.goForward()
  await page.waitForURL('**/inbox')
  await page.reload()
  await control(page, 'back-button').waitFor()
  await page.goBack()
  await control(page, 'TopNav_NotificationCenter').waitFor()
  assert.equal(new URL(page.url()).pathname, '/g')
})

test("the browser's back button closes an overlay before it leaves the page", async t => {
  const page = await app.openPhone('/events/sample-runners', {
    signedInAs: samplePeople.leader.phoneNumber,
  })
  const path = '/events/sample-runners/sample-weekly'
  const openers = {
    'opened by its URL': () => page.goto(new URL(path, page.url()).href),
    'opened in the app': () => page.getByText('Old Pier Run').first().click(),
  }
  for (const [name, open] of Object.entries(openers)) {
    await t.test(name, async () => {
      await open()
      await page.getByRole('button', {name: 'Event options'}).click()
      const sheet = control(page, 'Event_Menu_Cancel')
      await sheet.waitFor()
      await page.goBack()
      await sheet.waitFor({state: 'detached'})
      assert.equal(new URL(page.url()).pathname, path)
      await page.goBack()
      await page.waitForURL('**/events/sample-runners')
    })
  }
})

test('going back works in browsers with a limited or missing Navigation API', async t => {
  const browsers = {
    'userInitiated is always false': () =>
      Object.defineProperty(NavigateEvent.prototype, 'userInitiated', {get: () => false}),
    'no Navigation API': () => Reflect.deleteProperty(globalThis, 'navigation'),
  }
  for (const [name, changeBrowser] of Object.entries(browsers)) {
    await t.test(name, async () => {
      const page = await app.openPhone('/events/sample-runners', {
        signedInAs: samplePeople.leader.phoneNumber,
      })
      await page.context().addInitScript(changeBrowser)
      const path = '/events/sample-runners/sample-weekly'
      const countPages = () => page.evaluate(() => history.length)
      const before = await countPages()
      await page.goto(new URL(path, page.url()).href)
      const menu = page.getByRole('button', {name: 'Event options'})
      await menu.waitFor()
      // Some browsers skip history entries that were added without user interaction.
      assert.equal(await countPages(), before + 1)
      await menu.click()
      await control(page, 'Event_Menu_Cancel').waitFor()
      await page.goBack()
      await control(page, 'Event_Menu_Cancel').waitFor({state: 'detached'})
      assert.equal(new URL(page.url()).pathname, path)
      await page.goBack()
      await page.waitForURL('**/events/sample-runners')
    })
  }
})

test('back and forward work in a tab opened by a link', async () => {
  const signedIn = await app.openPhone('/topics/sample-runners', {
    signedInAs: samplePeople.leader.phoneNumber,
  })
  await control(signedIn, 'drawer-button').waitFor()
  const page = await signedIn.context().newPage()
  const address = new URL('/topics/sample-runners/sample-saturdays', signedIn.url()).href
  // `replace` leaves no earlier history entry.
  await page.evaluate(url => location.replace(url), address)
  const openAndCloseSheet = async () => {
    await page.getByText('I’m in. Coffee afterwards?').click()
    const sheet = page.getByText('Copy', {exact: true})
    await sheet.waitFor()
    await page.goBack()
    await sheet.waitFor({state: 'detached'})
  }
  await openAndCloseSheet()
  await page.goBack()
  await control(page, 'Chat_Header').click()
  // The details have the same URL as the chat.
  await control(page, 'TopicDetails_Leave').click()
  await control(page, 'LeaveChat_Confirm').waitFor()
  await page.goBack()
  await control(page, 'LeaveChat_Confirm').waitFor({state: 'detached'})
  await control(page, 'TopicDetails_Manage').click()
  await page.waitForURL('**/edit')
  await page.goBack()
  await control(page, 'TopicDetails_Manage').waitFor()
  await page.goBack()
  await control(page, 'Chat_Header').waitFor()
  await page.goForward()
  await control(page, 'TopicDetails_Manage').waitFor()
  await page.reload()
  await openAndCloseSheet()
  await page.goForward()
  await page.waitForURL('**/edit')
})

test("going back repeatedly doesn't leave a form with unsaved changes without a confirmation", async t => {
  const path = '/events/sample-runners/sample-weekly'
  const page = await app.openPhone(path, {signedInAs: samplePeople.leader.phoneNumber})
  const openers = {
    'opened in the app': async () => {
      await page.getByRole('button', {name: 'Event options'}).click()
      await page.getByRole('button', {name: /^Edit event/}).click()
    },
    'opened by its URL': () => page.goto(new URL(`${path}/edit`, page.url()).href),
  }
  for (const [name, open] of Object.entries(openers)) {
    await t.test(name, async () => {
      await open()
      await control(page, 'EditEvent_N_meField').fill('Long Pier Run')
      const question = page.getByText('Discard changes?')
      // Repeated, so that each attempt starts from another history entry, down to the first.
      for (let time = 0; time < 4; time++) {
        await page.goBack()
        await question.waitFor()
        await page.goBack()
        await question.waitFor({state: 'detached'})
      }
      assert.equal(await control(page, 'EditEvent_N_meField').inputValue(), 'Long Pier Run')
    })
  }
})

test('the browser asks before it reloads a form with unsaved changes', async () => {
  const path = '/events/sample-runners/add'
  const page = await app.openPhone(path, {signedInAs: samplePeople.leader.phoneNumber})
  const name = control(page, 'EditEvent_N_meField')
  // Browsers only ask after the user has interacted with the page.
  await name.click()
  await name.fill('Long Pier Run')
  const question = page.waitForEvent('dialog')
  await page.evaluate(() => void setTimeout(() => location.reload()))
  await (await question).dismiss()
  assert.equal(await name.inputValue(), 'Long Pier Run')
})

test("the browser doesn't ask before it reloads a form without changes", async () => {
  const page = await app.openPhone('/newGroup', {signedInAs: samplePeople.leader.phoneNumber})
  await page.getByText('Getting started').click()
  // Staying on the page makes the reload fail.
  page.on('dialog', question => question.dismiss())
  await page.reload()
})

test('a form reopened by the forward button also asks before it is left', async () => {
  const path = '/events/sample-runners/sample-weekly'
  const page = await app.openPhone(path, {signedInAs: samplePeople.leader.phoneNumber})
  await page.goto(new URL(`${path}/edit`, page.url()).href)
  const name = control(page, 'EditEvent_N_meField')
  await name.click()
  await page.goBack()
  await control(page, 'Event_Menu').waitFor()
  await page.goForward()
  await name.fill('Long Pier Run')
  await page.goBack()
  await page.getByText('Discard changes?').waitFor()
})

/**
 * Delays the rendering of tabs that haven't been opened yet, which the app does after 300 ms, until the event
 * "drawTabs".
 */
const delayTabs = () => {
  const {setTimeout} = globalThis
  const wait = (run: () => void, delay?: number) => {
    if (delay !== 300) return setTimeout(run, delay)
    addEventListener('drawTabs', run, {once: true})
    return 0
  }
  Object.assign(globalThis, {setTimeout: wait})
}

test("going back works after a form's changes were discarded", async t => {
  for (const isReloaded of [false, true]) {
    await t.test(isReloaded ? 'after a reload' : 'without a reload', async () => {
      const page = await app.openPhone('/events/sample-runners', {
        signedInAs: samplePeople.leader.phoneNumber,
      })
      await page.getByText('Old Pier Run').first().click()
      await page.getByRole('button', {name: 'Event options'}).click()
      await page.getByRole('button', {name: /^Edit event/}).click()
      await page.waitForURL('**/edit')
      if (isReloaded) {
        await page.addInitScript(delayTabs)
        await page.reload()
      }
      await control(page, 'EditEvent_N_meField').fill('Long Pier Run')
      const question = page.getByText('Discard changes?')
      await page.goBack()
      await question.waitFor()
      if (isReloaded) {
        await page.evaluate(() => dispatchEvent(new Event('drawTabs')))
        await page.getByTestId('drawer-button').nth(1).waitFor({state: 'attached'})
      }
      await page.goBack()
      await question.waitFor({state: 'detached'})
      // After a reload, the app adds the form's URL to the history again.
      await page.waitForURL('**/edit')
      await page.goBack()
      await page.getByRole('button', {exact: true, name: 'Discard'}).click()
      await page.waitForURL('**/sample-weekly')
      await page.goBack()
      await page.waitForURL('**/events/sample-runners')
    })
  }
})

test('a user who is removed from the open group sees another group, or the search for groups', async () => {
  const {phoneNumber, userId} = samplePeople.member
  // Otherwise the user's events would open.
  app.world.database.write({eventAttendance: null})
  const page = await app.openPhone('/members/sample-runners', {signedInAs: phoneNumber})
  await control(page, 'GroupNav_Members').waitFor()
  leaveGroup(app.world.database, 'sample-runners', userId)
  await page.getByText('You are no longer a member of Harbour Morning Runners.').waitFor()
  await control(page, 'Waiver_Continue').waitFor()
  leaveGroup(app.world.database, 'sample-exchange', userId)
  await page.waitForURL('**/g')
})

test('the navigation bars show unread counts and a missing connection', async () => {
  const {phoneNumber, userId} = samplePeople.leader
  app.world.database.write({
    [`inAppBadges/${userId}`]: {communityBottomNavBadges: {'sample-runners': {topics: 12}}},
  })
  const page = await app.openPhone('/events/sample-runners', {signedInAs: phoneNumber})
  await control(page, 'GroupNav_Topics').getByText('9+').waitFor()
  // Each tab has a banner, which is hidden while the device is online.
  const banner = page
    .locator('[aria-live]:not([aria-hidden=true])', {hasText: 'No connection'})
    .filter({visible: true})
  await page.context().setOffline(true)
  await banner.waitFor()
  await page.context().setOffline(false)
  await banner.waitFor({state: 'detached'})
})

test("a link opened by one user isn't restored for the next one", async () => {
  const page = await app.openPhone(signInLink('/account/payments'))
  await page.waitForURL('**/account/payments')
  await page.goto(new URL('/signout', page.url()).href)
  await page.waitForURL(url => url.pathname === '/')
  assert.equal(await control(page, 'TopNav_MyAccount').count(), 0)
})

test('a user who is removed from a group while editing their profile keeps their input', async () => {
  const {phoneNumber, userId} = samplePeople.leader
  const page = await app.openPhone('/members/sample-garden', {signedInAs: phoneNumber})
  await control(page, 'TopNav_MyAccount').click()
  await control(page, 'UserProfile_Edit').click()
  const words = control(page, 'MyProfile_AboutMeInput')
  await words.fill('Digs before breakfast')
  leaveGroup(app.world.database, 'sample-garden', userId)
  await page.getByText('You are no longer a member of Mill Lane Community Garden.').waitFor()
  assert.equal(await words.inputValue(), 'Digs before breakfast')
  // Other tests need the membership.
  await addSamples(app.world)
})

test('a member with an unpaid membership sees an event opened by a link like a non-member', async () => {
  const {phoneNumber, userId} = samplePeople.member
  const {database} = app.world
  joinGroup(database, 'sample-choir', userId, {skipsOnboarding: true})
  database.write({
    'events/v2/open-evening': {
      communityId: 'sample-choir',
      eventId: 'open-evening',
      name: 'Open evening',
      requiresCommunitySignUp: false,
      timestamp: Date.now() + DAY,
    },
    [`stripe/subscriptions/membershipStatus/sample-choir/${userId}/status`]: 'trial_expired',
  })
  const page = await app.openPhone('/events/sample-choir/open-evening', {signedInAs: phoneNumber})
  await page.getByText('Register to see all event details').waitFor()
  assert.equal(await control(page, 'Event_CheckinButton').count(), 0)
  await control(page, 'Event_Back').click()
  await control(page, 'start-membership-button').waitFor()
})

test("a notification of another group asks before it replaces a topic that couldn't be created, or a poll", async () => {
  const page = await app.openPhone('/topics/sample-runners/add', {
    signedInAs: samplePeople.leader.phoneNumber,
  })
  const stay = async () => {
    await pressNotification(page, '/events/sample-garden/sample-collab')
    await page.getByRole('button', {name: "Don't leave"}).click()
  }
  app.world.faults.set('threads-createTopic', {code: 'permission-denied', times: 1})
  await control(page, 'Topics_N_meInput').fill('New shirts')
  await control(page, 'Topics_CreateTopicButton').click()
  await page.getByRole('button', {name: "You don't have permission"}).click()
  await stay()
  // The button ignores a second press within a second.
  await page.waitForTimeout(1000)
  await control(page, 'Topics_CreateTopicButton').click()
  await page.waitForURL(/sample-runners\/(?!add)/)
  await control(page, 'ChatFeatures_Polls').click()
  await control(page, 'Polls_QuestionInput').fill('Which colour?')
  await stay()
  assert.equal(await control(page, 'Polls_QuestionInput').inputValue(), 'Which colour?')
})

for (const place of ['account', 'settings of the group']) {
  test(`a user who is removed from a group on the screen "${place}" stays there; going back opens the next group's paywall`, async () => {
    const {phoneNumber, userId} = samplePeople.member
    const {database} = app.world
    joinGroup(database, 'sample-runners', userId, {skipsOnboarding: true})
    joinGroup(database, 'sample-choir', userId, {skipsOnboarding: true})
    database.write({
      [`stripe/subscriptions/membershipStatus/sample-choir/${userId}/status`]: 'trial_expired',
      [`userSettings/${userId}/communityLastActivity/sample-choir`]: Date.now(),
    })
    // The paywall status is cached, so the paywall opens immediately instead of the tabs.
    const page = await app.openPhone('/topics/sample-choir', {signedInAs: phoneNumber})
    await control(page, 'paywall-close-button').click()
    await control(page, 'back-button').click()
    await page.getByText('Harbour Morning Runners').filter({visible: true}).last().click()
    await page.waitForURL('**/topics/sample-runners')
    await control(page, 'TopNav_MyAccount').click()
    const settings = page.getByRole('button', {name: 'Group Settings: Harbour Morning Runners'})
    await settings.waitFor()
    if (place !== 'account') {
      await settings.click()
      await control(page, 'GroupSettings_LeaveGroup').waitFor()
    }
    database.write({[`userSettings/${userId}/communityLastActivity/sample-choir`]: Date.now()})
    leaveGroup(database, 'sample-runners', userId)
    await page.getByText('You are no longer a member of Harbour Morning Runners.').waitFor()
    await control(page, 'UserProfile_Back').click()
    await control(page, 'paywall-continue-button').waitFor()
    assert.doesNotMatch(page.url(), /account/)
  })
}

test("after a notification of another group, the URL and the browser's back button follow the open screens", async () => {
  const page = await app.openPhone('/groupSettings/sample-choir', {
    signedInAs: samplePeople.leader.phoneNumber,
  })
  await control(page, 'admin-settings-button').click()
  await page.waitForURL('**/admin')
  await pressNotification(page, '/events/sample-garden/sample-collab')
  await control(page, 'Event_Back').click()
  await page.waitForURL('**/events/sample-garden')
  await page.goBack()
  await page.waitForURL('**/groupSettings/sample-choir/admin')
})

test("a notification of another group, an invitation, or the drawer asks before it replaces a member's unsaved profile", async () => {
  const page = await app.openPhone('/account/groupSettings/sample-choir/profile', {
    signedInAs: samplePeople.supporter.phoneNumber,
  })
  const visibility = page.getByRole('switch', {name: 'Group Visibility'})
  await visibility.click()
  for (const link of [
    '/events/sample-tea/sample-moon',
    '/account/groupSettings/sample-tea/profile',
    '/invite/used',
  ]) {
    await pressNotification(page, link)
    await page.getByText('Leave without saving?').waitFor()
    await page.getByRole('button', {name: 'Stay'}).click()
    await control(page, 'MyProfile_Save').waitFor()
  }
  await pressNotification(page, '/members/sample-choir')
  await control(page, 'drawer-button').click()
  await control(page, 'joined-group-sample-tea').click()
  await page.getByText('Leave without saving?').waitFor()
})

test('the drawer asks before it discards a form in another tab', async () => {
  const {phoneNumber, userId} = samplePeople.leader
  app.world.database.write({[`userSettings/${userId}/prospectiveCommunities/sample-books`]: true})
  const page = await app.openPhone('/events/sample-runners/add', {signedInAs: phoneNumber})
  await control(page, 'EditEvent_N_meField').fill('Long Pier Run')
  await pressNotification(page, '/members/sample-runners')
  for (const entry of [
    // This group still has to load.
    control(page, 'joined-group-sample-garden'),
    control(page, 'prospective-group-sample-books'),
    control(page, 'discover-groups-button'),
    page.getByRole('button', {name: 'Refer a group'}),
    page.getByRole('button', {name: 'Create group'}),
  ]) {
    await control(page, 'drawer-button').click()
    await entry.click()
    await page.getByRole('button', {name: "Don't leave"}).click()
  }
  // The group's loading screen doesn't discard the event that the notification opens.
  await pressNotification(page, '/events/sample-choir/sample-weekend')
  await page.getByRole('button', {name: 'Discard'}).click()
  await page.getByText('Choir Weekend by the Sea').filter({visible: true}).first().waitFor()
})

test('a user who is removed from a group while creating an event sees another group, without a question', async () => {
  const {phoneNumber, userId} = samplePeople.leader
  const create = async () => {
    const page = await app.openPhone('/events/sample-garden/add', {signedInAs: phoneNumber})
    await control(page, 'EditEvent_N_meField').fill('New beds')
    return page
  }
  const leave = async (page: Page) => {
    leaveGroup(app.world.database, 'sample-garden', userId)
    await page.getByText('You are no longer a member of Mill Lane Community Garden.').waitFor()
    // The next phone, and other tests, need the membership.
    await addSamples(app.world)
  }
  const editor = await create()
  await leave(editor)
  await editor.waitForURL('**/topics/*')

  const chats = await create()
  await pressNotification(chats, '/directs')
  await control(chats, 'back-button').waitFor()
  await leave(chats)
  await control(chats, 'back-button').click()
  await chats.waitForURL('**/events/*')
})

test('a link asks before it discards the unsaved profile of a founder, or the name of the new group', async () => {
  const page = await app.openPhone('/newGroup', {signedInAs: samplePeople.visitor.phoneNumber})
  await control(page, 'NewGroup_Education_Submit').click()
  for (const [field, text, button] of [
    ['NewGroup_EmailInput', 'noor@example.com', 'NewGroup_ProfileSubmit'],
    ['new-group-name-field', 'Night Market Cooks', 'NewGroup_NameSubmit'],
  ]) {
    await control(page, field).fill(text)
    await pressNotification(page, '/invite/used')
    await page.getByRole('button', {name: "Don't leave"}).click()
    await control(page, button).click()
  }
  await control(page, 'NewGroup_PhotoSubmit').waitFor()
  await pressNotification(page, '/invite/used')
  await page.waitForURL('**/invite/used')
})

const formsInModals = [
  {buttons: ['MemberRoles_Add'], field: 'Name', path: '/members/sample-runners'},
  {
    buttons: ['UserProfile_Menu', 'UserProfile_Manage'],
    field: 'Title',
    path: '/members/sample-runners/sample-neighbour-02',
  },
  {
    buttons: ['EditEvent_AddRegistration'],
    field: 'Label',
    path: '/events/sample-runners/sample-weekly/edit',
  },
]
for (const {buttons, field, path} of formsInModals) {
  test(`a notification of another group asks before it discards input in a modal on ${path}`, async () => {
    const page = await app.openPhone(path, {signedInAs: samplePeople.leader.phoneNumber})
    for (const button of buttons) await control(page, button).click()
    const input = page.getByRole('textbox', {exact: true, name: field})
    await input.fill('Captain')
    await pressNotification(page, '/events/sample-garden/sample-collab')
    await page.getByRole('button', {name: "Don't leave"}).click()
    assert.equal(await input.inputValue(), 'Captain')
    await pressNotification(page, '/events/sample-garden/sample-collab')
    await page.getByRole('button', {exact: true, name: 'Discard'}).click()
    await control(page, 'Event_Name').waitFor()
  })
}
