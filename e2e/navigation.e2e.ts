import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import {DAY} from '../packages/emulators/src/durations.ts'
import {joinGroup, leaveGroup} from '../packages/emulators/src/records/groupMembers.ts'
import {samplePeople} from '../packages/emulators/src/samples/samplePeople.ts'
import {control, openApp} from './app.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const {email, password} = samplePeople.leader

const signInLink = (redirect: string) =>
  `/signin?${new URLSearchParams({email, password, redirect})}`

test('an event of a group that was not joined lies above the page of its group', async () => {
  const page = await app.openPhone(signInLink('/events/unknown-group/some-event'))
  await page.waitForURL('**/events/unknown-group/some-event')
  await control(page, 'Event_Back').click()
  await page.waitForURL('**/g/unknown-group')
})

test('an event needs the room of the tabs, and another group begins with its topics', async () => {
  const page = await app.openPhone(signInLink('/events/sample-garden'))
  await page.waitForURL('**/events/sample-garden')
  await control(page, 'GroupNav_Events').waitFor()
  await page.goto(new URL('/events/sample-garden/some-event', page.url()).href)
  await control(page, 'Event_Back').waitFor()
  assert.equal(await control(page, 'GroupNav_Events').count(), 0)
  await control(page, 'Event_Back').click()
  const otherGroup = control(page, 'joined-group-sample-runners')
  await control(page, 'drawer-button').click()
  // By then the browser knows of the drawer.
  await page.locator('[role=dialog]:focus').waitFor()
  await page.goBack()
  await otherGroup.waitFor({state: 'hidden'})
  assert.equal(new URL(page.url()).pathname, '/events/sample-garden')
  await control(page, 'drawer-button').click()
  await otherGroup.click()
  await page.waitForURL('**/topics/sample-runners')
})

test('who came by a link to a first screen goes back to their groups', async () => {
  const page = await app.openPhone(signInLink('/referZorvi'))
  await page.waitForURL('**/referZorvi')
  await page.reload()
  await control(page, 'back-button').click()
  await control(page, 'joined-group-sample-runners').waitFor()
})

test('a link that leads nowhere lets go of whoever goes back', async () => {
  const page = await app.openPhone('/account', {signedInAs: samplePeople.leader.phoneNumber})
  await page.goto(new URL('/nowhere', page.url()).href)
  await control(page, 'GroupNav_Topics').waitFor()
  await page.goBack()
  await control(page, 'MyAccount_Settings').waitFor()
})

test('a link to a leader’s screen waits on a new phone until the leader is known', async () => {
  const path = '/groupSettings/sample-runners/roles'
  const leaders = await app.openPhone(path, {signedInAs: samplePeople.leader.phoneNumber})
  await control(leaders, 'back-button').waitFor()
  assert.equal(new URL(leaders.url()).pathname, path)
  const members = await app.openPhone(path, {signedInAs: samplePeople.member.phoneNumber})
  await members.waitForURL('**/groupSettings/sample-runners')
})

test('the keyboard finds the screen that opens, and comes back to where it left', async () => {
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

test('quick taps on the bell open one inbox, and the browser’s buttons know the way', async () => {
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

test('the browser’s back closes what lies over a page before it leads away', async t => {
  const page = await app.openPhone('/events/sample-runners', {
    signedInAs: samplePeople.leader.phoneNumber,
  })
  const path = '/events/sample-runners/sample-weekly'
  const ways = {
    'that was opened by its address': () => page.goto(new URL(path, page.url()).href),
    'that was opened in the app': () => page.getByText('Old Pier Run').first().click(),
  }
  for (const [name, open] of Object.entries(ways)) {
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

test('back works the same wherever browsers tell less of their moves, or nothing', async t => {
  const browsers = {
    'calls no move a person’s': () =>
      Object.defineProperty(NavigateEvent.prototype, 'userInitiated', {get: () => false}),
    'tells of none': () => Reflect.deleteProperty(globalThis, 'navigation'),
  }
  for (const [name, forget] of Object.entries(browsers)) {
    await t.test(name, async () => {
      const page = await app.openPhone('/events/sample-runners', {
        signedInAs: samplePeople.leader.phoneNumber,
      })
      await page.context().addInitScript(forget)
      const path = '/events/sample-runners/sample-weekly'
      const countPages = () => page.evaluate(() => history.length)
      const before = await countPages()
      await page.goto(new URL(path, page.url()).href)
      const menu = page.getByRole('button', {name: 'Event options'})
      await menu.waitFor()
      // Some skip a page that was laid before anybody pressed anything.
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

test('in a tab that a link has opened, back and forward go on working', async () => {
  const signedIn = await app.openPhone('/topics/sample-runners', {
    signedInAs: samplePeople.leader.phoneNumber,
  })
  await control(signedIn, 'drawer-button').waitFor()
  const page = await signedIn.context().newPage()
  const address = new URL('/topics/sample-runners/sample-saturdays', signedIn.url()).href
  // Leaves nothing before it.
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
  // The details have the chat's own address.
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

test('however often the browser goes back, a changed form is left by an answer alone', async t => {
  const path = '/events/sample-runners/sample-weekly'
  const page = await app.openPhone(path, {signedInAs: samplePeople.leader.phoneNumber})
  const ways = {
    'that was opened in the app': async () => {
      await page.getByRole('button', {name: 'Event options'}).click()
      await page.getByRole('button', {name: /^Edit event/}).click()
    },
    'that was opened by its address': () => page.goto(new URL(`${path}/edit`, page.url()).href),
  }
  for (const [name, open] of Object.entries(ways)) {
    await t.test(name, async () => {
      await open()
      await control(page, 'EditEvent_N_meField').fill('Long Pier Run')
      const question = page.getByText('Discard changes?')
      // Each time from another place in the browser's list of pages, until below the first.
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

test('a form that the browser came back to is not left unasked either', async () => {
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

/** The tabs that nobody has opened yet are drawn after 300 ms: here not before they are told to. */
const keepTabsWaiting = () => {
  const {setTimeout} = globalThis
  const wait = (run: () => void, delay?: number) => {
    if (delay !== 300) return setTimeout(run, delay)
    addEventListener('drawTabs', run, {once: true})
    return 0
  }
  Object.assign(globalThis, {setTimeout: wait})
}

test('a form that was left after all leaves the way back open', async t => {
  for (const isReloaded of [false, true]) {
    await t.test(isReloaded ? 'after a reload' : 'at once', async () => {
      const page = await app.openPhone('/events/sample-runners', {
        signedInAs: samplePeople.leader.phoneNumber,
      })
      await page.getByText('Old Pier Run').first().click()
      await page.getByRole('button', {name: 'Event options'}).click()
      await page.getByRole('button', {name: /^Edit event/}).click()
      await page.waitForURL('**/edit')
      if (isReloaded) {
        await page.addInitScript(keepTabsWaiting)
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
      // The form's address is laid anew after a reload.
      await page.waitForURL('**/edit')
      await page.goBack()
      await page.getByRole('button', {exact: true, name: 'Discard'}).click()
      await page.waitForURL('**/sample-weekly')
      await page.goBack()
      await page.waitForURL('**/events/sample-runners')
    })
  }
})

test('whoever is removed from the open group goes on in another one, or finds one', async () => {
  const {phoneNumber, userId} = samplePeople.member
  // Whoever had events to go to would see those.
  app.world.database.write({eventAttendance: null})
  const page = await app.openPhone('/members/sample-runners', {signedInAs: phoneNumber})
  await control(page, 'GroupNav_Members').waitFor()
  leaveGroup(app.world.database, 'sample-runners', userId)
  await page.getByText('You are no longer a member of Harbour Morning Runners.').waitFor()
  await control(page, 'Waiver_Continue').waitFor()
  leaveGroup(app.world.database, 'sample-exchange', userId)
  await page.waitForURL('**/g')
})

test('the bars tell how much is new, and that the phone is offline', async () => {
  const {phoneNumber, userId} = samplePeople.leader
  app.world.database.write({
    [`inAppBadges/${userId}`]: {communityBottomNavBadges: {'sample-runners': {topics: 12}}},
  })
  const page = await app.openPhone('/events/sample-runners', {signedInAs: phoneNumber})
  await control(page, 'GroupNav_Topics').getByText('9+').waitFor()
  // The strip stays, without height and unheard, when the phone is online; each tab has one.
  const banner = page
    .locator('[aria-live]:not([aria-hidden=true])', {hasText: 'No connection'})
    .filter({visible: true})
  await page.context().setOffline(true)
  await banner.waitFor()
  await page.context().setOffline(false)
  await banner.waitFor({state: 'detached'})
})

test('the last person’s link is not there for the next one', async () => {
  const page = await app.openPhone(signInLink('/account/payments'))
  await page.waitForURL('**/account/payments')
  await page.goto(new URL('/signout', page.url()).href)
  await page.waitForURL(url => url.pathname === '/')
  assert.equal(await control(page, 'TopNav_MyAccount').count(), 0)
})

test('whoever is removed while they write about themselves goes on with it', async () => {
  const {phoneNumber, userId} = samplePeople.leader
  const page = await app.openPhone('/members/sample-garden', {signedInAs: phoneNumber})
  await control(page, 'TopNav_MyAccount').click()
  await control(page, 'UserProfile_Edit').click()
  const words = control(page, 'MyProfile_AboutMeInput')
  await words.fill('Digs before breakfast')
  leaveGroup(app.world.database, 'sample-garden', userId)
  await page.getByText('You are no longer a member of Mill Lane Community Garden.').waitFor()
  assert.equal(await words.inputValue(), 'Digs before breakfast')
})

test('who has to pay for a group first opens its event by a link, as everybody from outside does', async () => {
  const {phoneNumber, userId} = samplePeople.member
  const {database} = app.world
  joinGroup(database, 'sample-choir', userId, {isWelcomed: true})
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

for (const place of ['account', 'settings of the group']) {
  test(`whoever is removed in their ${place} stays there, and back lies what the next group asks`, async () => {
    const {phoneNumber, userId} = samplePeople.member
    const {database} = app.world
    joinGroup(database, 'sample-runners', userId, {isWelcomed: true})
    joinGroup(database, 'sample-choir', userId, {isWelcomed: true})
    database.write({
      [`stripe/subscriptions/membershipStatus/sample-choir/${userId}/status`]: 'trial_expired',
      [`userSettings/${userId}/communityLastActivity/sample-choir`]: Date.now(),
    })
    // The paywall is known from before, so it stands at once where the tabs would.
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
