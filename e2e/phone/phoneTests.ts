/**
 * Runs short flows on the scripts that phones load, which `npm run build:phones` has to create before. To run
 * them again without building, with the app's logs:
 *   PHONE_LOG=1 npx node --test --test-force-exit e2e/phone/ios.e2e.ts
 */
import assert from 'node:assert/strict'
import {globSync} from 'node:fs'
import {join} from 'node:path'
import {after, before, beforeEach, mock, test} from 'node:test'
import {setTimeout} from 'node:timers/promises'
import {notifyPeople} from '../../packages/emulators/src/notifications/notifyPeople.ts'
import {startOnFreePorts} from '../../packages/emulators/src/startOnFreePorts.ts'
import {addSamples} from '../../packages/emulators/src/samples/addSamples.ts'
import {root} from '../../scripts/run.ts'
import {idleTimeout, reconnectDelay} from './backEnd.ts'
import type {Platform} from './declarations/libraries.ts'
import {textOf} from './layout.ts'
import type {Push} from './notifications.ts'
import {type Files, startPhone} from './phone.ts'
import {until} from './until.ts'
import type {View} from './View.ts'

const scripts = join(root, '.cache/phones')

/** A path in each area, and a text on its screen. */
const screens = {
  'account/payments': 'Payment Method',
  'account/profile/edit': 'First Name',
  'content/sample-runners/album/all': 'All Photos',
  directs: 'Kenji Morita',
  'events/sample-runners/add': 'Event Name',
  'events/sample-runners/sample-race/edit': 'GMT+9',
  'events/sample-runners/sample-weekly': 'Old Pier Run',
  'g/sample-tea': '月見茶会',
  'groupSettings/sample-runners/admin': 'Group appearance',
  'groupSettings/sample-runners/roles': 'Route captains',
  newGroup: 'Getting started',
}

let backEnd: Awaited<ReturnType<typeof startOnFreePorts>>
before(async () => {
  backEnd = await startOnFreePorts()
})
beforeEach(async () => {
  await addSamples(backEnd.world)
  // Removes a changed waiver, which would open instead of the member's home screen.
  backEnd.world.database.write({
    'eSignDocuments/byCommunity/sample-exchange': null,
    'events/v2/sample-race/timezone': 'Asia/Tokyo',
  })
})
after(() => backEnd.stop())

const leader = '2025550101'
const member = '2025550102'
const newcomer = '2025550177'
const visitor = '2025550103'

type Options = Partial<Parameters<typeof startPhone>[0]>

const open = (platform: Platform, options: Options = {}) => {
  const [script = ''] = globSync(`**/${platform}/*.js`, {cwd: scripts})
  const ports = {...backEnd.ports}
  return startPhone({platform, ports, script: join(scripts, script), ...options})
}

const signIn = async (phone: ReturnType<typeof open>, number: string) => {
  await phone.press('Sign In')
  await phone.type('Login_PhoneNumberInput', number)
  await phone.press('Login_PhoneNumberContinueButton')
  await phone.type('Login_PhoneNumberVerificationCodeInput-0', '123456')
  await phone.see('Members')
}

const openSignedIn = async (platform: Platform, number: string, options?: Options) => {
  const phone = open(platform, options)
  await signIn(phone, number)
  return phone
}

/** Errors that would crash the app, and modals that don't open or close. */
const listErrors = ({failures, renderer}: ReturnType<typeof open>) => [
  ...failures,
  ...renderer.windows.faults,
]

/** The last text message with a code. */
const lastText = () => backEnd.world.accounts.texts.at(-1) ?? assert.fail('No code was sent')

/** In ms: enough for the app to process an event. */
const eventDelay = 100
/** In ms: enough to sign in. */
const signInDelay = 1500

const chat = 'topics/sample-runners/sample-general'
type Message = {createdAt: number; media?: object}
const readChat = () => {
  const path = 'messages/sample-runners/sample-general'
  return Object.values(backEnd.world.database.read<Record<string, Message>>(path) ?? {})
}

/** Returns the push message that the back end sends to a leader for a new chat message. */
const createPushToLeader = (body: string) => {
  const {world} = backEnd
  let push: Push = {data: {}}
  world.sendPush = (_, {data}) => {
    push = {data: Object(data)}
    return 'sent'
  }
  notifyPeople(world, {
    body,
    channelId: 'chatsNewCommunityMessage',
    communityId: 'sample-runners',
    deepLink: `zorvi://${chat}`,
    notificationType: 'Chat_NewMessage',
    senderId: 'sample-member',
    threadId: 'sample-general',
    threadType: 'community',
    title: 'General',
    userIds: ['sample-leader'],
  })
  return push
}

/** A push message that the native library rejects: without channel and person, and with a null value. */
const withoutDetails = ({data}: Push): Push => {
  const {android, channelId: _, ...description} = JSON.parse(data.notification ?? '')
  const {messages} = android.style
  const bare = {groupId: android.groupId, style: {messages, type: android.style.type}}
  const details = {...description.data, channelId: null}
  return {data: {notification: JSON.stringify({...description, android: bare, data: details})}}
}

/** Registered per platform, so that both run in parallel. */
export const registerPhoneTests = (platform: Platform) => {
  test(`${platform}: a leader signs in, sends a photo and a text in a chat opened by a link, copies a message, and opens every area`, async () => {
    const phone = await openSignedIn(platform, leader)
    phone.openLink(`zorvi://${chat}`)
    const start = Date.now()
    await phone.press('Photos and videos')
    await phone.press('Send')
    await until(
      () => 'The photo never arrived',
      () => readChat().some(({createdAt, media}) => media && createdAt >= start),
    )
    const greeting = `Hello from ${platform}`
    await phone.type(
      'Chat_MessageInput',
      platform === 'ios' ? 'Hello from ois' : greeting,
      greeting,
    )
    await phone.press('Send')
    await phone.press(greeting)
    assert.equal(phone.renderer.textIn(await phone.see('Chat_MessageInput')), '')
    if (platform === 'android') {
      // The back button deselects the message before it leaves the chat.
      await phone.see('Copy')
      phone.goBack()
      await phone.press(`Hello from ${platform}`)
    }
    await phone.press('Copy')
    phone.moveTo('background')
    phone.moveTo('active')
    await phone.press('back')
    await phone.press('Events')
    await phone.see('Upcoming events')

    for (const [path, text] of Object.entries(screens)) {
      phone.openLink(`zorvi://${path}`)
      await phone.see(text)
    }
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test(`${platform}: notifications show and open their chat until the user signs out`, async () => {
    backEnd.world.database.write({'userDevices/sample-leader/any/notificationToken': 'any'})
    const files: Files = new Map()
    const phone = await openSignedIn(platform, leader, {files})
    phone.notifications.receive(createPushToLeader('While the app is in use'))
    const shown = await phone.notifications.see()
    assert.ok(phone.notifications.isAudible(shown))
    phone.notifications.press(shown)
    await phone.see('Chat_MessageInput')
    await phone.press('back')
    phone.moveTo('background')
    const texts = ['I <3 this group & you,\nsee you at 7', 'While it is aside']
    for (const text of texts) {
      phone.notifications.receive(withoutDetails(createPushToLeader(text)))
      await phone.notifications.see(text)
    }
    phone.notifications.press(await phone.notifications.see())
    phone.moveTo('active')
    await phone.see('Chat_MessageInput')
    await phone.close()

    const closed = open(platform, {files, isClosed: true})
    closed.notifications.receive(withoutDetails(createPushToLeader('While it is closed')))
    const openedBy = await closed.notifications.see()
    await closed.close()

    const again = open(platform, {files, openedBy})
    await again.see('Chat_MessageInput')
    again.openLink('zorvi://signout')
    await again.see('Sign In')
    await again.close()
    const last = open(platform, {files})
    await last.see('Sign In')
    const failures = [phone, closed, again, last].flatMap(listErrors)
    assert.deepEqual([failures, last.notifications.shown.size], [[], 0])
    await last.close()
  })

  test(`${platform}: the user can sign out although the phone has no space left`, async () => {
    const files: Files = new Map()
    const phone = await openSignedIn(platform, member, {files})
    const stored = files.get('mmkv.default')!
    stored.set = key => {
      throw new Error(`Failed to set value for key "${key}"!`)
    }
    stored.delete = () => false
    phone.openLink('zorvi://signout')
    await phone.see('Sign In')
    await phone.close()
  })

  test(`${platform}: a notification shown while the app was in use opens its chat after the app was closed`, async () => {
    backEnd.world.database.write({'userDevices/sample-leader/any/notificationToken': 'any'})
    const files: Files = new Map()
    const phone = await openSignedIn(platform, leader, {files})
    phone.notifications.receive(createPushToLeader('Later'))
    const openedBy = await phone.notifications.see('Later')
    await phone.close()
    const again = open(platform, {files, openedBy})
    await again.see('Chat_MessageInput')
    await again.close()
  })

  test(`${platform}: the code field is still open when the user returns to the app`, async () => {
    const phone = open(platform)
    await phone.press('Sign In')
    await phone.type('Login_PhoneNumberInput', leader)
    await phone.press('Login_PhoneNumberContinueButton')
    await phone.see('Login_PhoneNumberVerificationCodeInput-0')
    phone.moveTo('background')
    await setTimeout(1000)
    phone.moveTo('active')
    await phone.type('Login_PhoneNumberVerificationCodeInput-0', '123456')
    await phone.see('Members')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test(`${platform}: a link to a group opens after the sign-in, even if the system closed the app while the user looked up the code`, async () => {
    const files: Files = new Map()
    const openSignIn = async (options?: Options) => {
      const phone = open(platform, {files, ...options})
      await phone.press('Sign In')
      await phone.type('Login_PhoneNumberInput', visitor)
      await phone.press('Login_PhoneNumberContinueButton')
      await phone.see('Login_PhoneNumberVerificationCodeInput-0')
      return phone
    }
    const phone = await openSignIn({openedWith: 'https://app.zorvi.example/g/sample-tea'})
    phone.moveTo('background')
    await setTimeout(eventDelay)
    await phone.close()
    const again = await openSignIn()
    await again.type('Login_PhoneNumberVerificationCodeInput-0', '123456')
    await again.see('月見茶会')
    assert.deepEqual([phone, again].flatMap(listErrors), [])
    await again.close()
  })

  test(`${platform}: a code that arrives late still works after another one was refused`, async () => {
    const {accounts, rateLimiter} = backEnd.world
    const phone = open(platform)
    await phone.type('Full Name', 'Ada Byron')
    await phone.type('Login_PhoneNumberInput', newcomer)
    await phone.press('Login_PhoneNumberContinueButton')
    await phone.see('Login_PhoneNumberVerificationCodeInput-0')
    const limit = mock.method(rateLimiter, 'consumeShared', () => false)
    await phone.press('Login_ResendSmsCodeButton')
    await phone.see('Login_ResendSmsCodeButton')
    assert.equal(limit.mock.callCount(), 1)
    limit.mock.restore()
    await phone.type('Login_PhoneNumberVerificationCodeInput-0', accounts.texts.at(-1)?.code ?? '')
    await phone.see('Create group')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test(`${platform}: the same screen is open after a permission was changed in the system settings`, async () => {
    const files: Files = new Map()
    const phone = open(platform, {files})
    const refused = async () => ({canAskAgain: false, granted: false, status: 'denied'})
    phone.answers.ExpoContactsNext = {getPermissionsAsync: refused}
    await signIn(phone, leader)
    phone.openLink('zorvi://members/sample-runners')
    await phone.press('Enable')
    await setTimeout(eventDelay)
    // The system ends the app.
    await phone.close()
    const again = open(platform, {files})
    await again.see('Search members')
    assert.deepEqual([phone, again].flatMap(listErrors), [])
    await again.close()
  })

  test(`${platform}: a new e-mail address works once its code is entered, even after a restart`, async () => {
    const {accounts} = backEnd.world
    const account = accounts.findByPhoneNumber(`+1${leader}`)!
    accounts.setPassword(account, 'sample-password')
    const files: Files = new Map()
    const phone = await openSignedIn(platform, leader, {files})
    phone.openLink('zorvi://account/auth/login')
    await phone.type('ChangeLogin_NewEmail', 'maya@example.com')
    await phone.type('ChangeLogin_ConfirmNewEmail', 'maya@example.com')
    await phone.type('ChangeLogin_Password', 'sample-password')
    await phone.press('ChangeLogin_Save')
    await phone.see('Verification code')
    await phone.close()
    const again = open(platform, {files})
    await again.type('Verification code', accounts.mails.at(-1)?.verificationCode ?? '')
    assert.equal(account.email, 'leader@example.com')
    await again.press('Next')
    await again.see('You now sign in with maya@example.com.')
    assert.equal(account.email, 'maya@example.com')
    assert.deepEqual([phone, again].flatMap(listErrors), [])
    await again.close()
  })

  test(`${platform}: a user changes their phone number`, async () => {
    const {accounts} = backEnd.world
    const phone = await openSignedIn(platform, member)
    phone.openLink('zorvi://account/phone/verify')
    await phone.type('PhoneVerification_PhoneInput', newcomer)
    await phone.press('PhoneVerification_PhoneSubmit')
    await phone.see('PhoneVerification_CodeInput-0')
    await phone.type('PhoneVerification_CodeInput-0', accounts.texts.at(-1)?.code ?? '')
    await phone.see('PhoneVerification_SuccessSubmit')
    assert.equal(accounts.findByPhoneNumber(`+1${newcomer}`)?.userId, 'sample-member')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test(`${platform}: an update is installed after a photo was picked, and the app returns to the chat`, async () => {
    const files: Files = new Map()
    const openedWith = 'zorvi://members/sample-runners'
    const phone = await openSignedIn(platform, leader, {files, hasUpdate: true, openedWith})
    phone.openLink(`zorvi://${chat}`)
    await phone.see('Chat_MessageInput')
    await until(
      () => 'No update was fetched',
      () => phone.downloads.length > 0,
    )
    await setTimeout(eventDelay)
    phone.stay.time = 60_000
    const start = Date.now()
    await phone.press('Photos and videos')
    await phone.press('Send')
    await until(
      () => 'The photo never arrived',
      () => readChat().some(({createdAt, media}) => media && createdAt >= start),
    )
    assert.deepEqual([listErrors(phone), phone.restarts], [[], []])
    phone.moveTo('background')
    await setTimeout(eventDelay)
    phone.clock.ahead += 60_000
    phone.moveTo('active')
    await until(
      () => 'The update never came',
      () => phone.restarts.length > 0,
    )
    const again = open(platform, {files, openedWith})
    await again.see('Chat_MessageInput')
    await again.close()
  })

  test(`${platform}: a milestone reached while a photo is picked opens after the picker has closed`, async () => {
    const phone = await openSignedIn(platform, leader)
    phone.openLink(`zorvi://${chat}`)
    let leavePicker = (): void => undefined
    phone.visit.end = new Promise(resolve => {
      leavePicker = resolve
    })
    await phone.press('Photos and videos')
    backEnd.world.database.write({
      'userSettings/sample-leader/groupSettings/sample-runners/checkInMilestoneByVariant/firstCheckIn':
        {eventEndsAt: Date.now() - 1000, eventId: 'sample-weekly', variant: 'firstCheckIn'},
    })
    await setTimeout(1000)
    leavePicker()
    await phone.press('Not now')
    await phone.press('Send')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test(`${platform}: a new window shows the last screen, or the one that a link opens`, async () => {
    const phone = await openSignedIn(platform, leader, {
      openedWith: 'zorvi://members/sample-runners',
    })
    phone.openLink(`zorvi://${chat}`)
    await phone.see('Chat_MessageInput')
    phone.closeScreen()
    phone.openScreen()
    await phone.see('Chat_MessageInput')
    phone.closeScreen()
    phone.openScreen('zorvi://directs')
    await phone.see('Kenji Morita')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test(`${platform}: a returning user can read stored content offline`, async () => {
    const files: Files = new Map()
    const phone = await openSignedIn(platform, leader, {files})
    await phone.see('Announcements')
    phone.moveTo('background')
    // The system gives the app a moment to save its state.
    await setTimeout(1000)
    await phone.close()
    const again = open(platform, {files})
    again.setOnline(false)
    await again.see('Announcements')
    await again.close()
  })

  test(`${platform}: a new user registers and joins a group`, async () => {
    const phone = open(platform)
    await phone.type('Full Name', 'Ada Byron')
    await phone.type('Login_PhoneNumberInput', newcomer)
    await phone.press('Login_PhoneNumberContinueButton')
    await phone.see('Login_PhoneNumberVerificationCodeInput-0')
    const code = backEnd.world.accounts.texts.at(-1)?.code ?? ''
    await phone.type('Login_PhoneNumberVerificationCodeInput-0', code)
    await phone.see('Introduction_FindGroup')
    phone.openLink('zorvi://g/sample-runners')
    await phone.press('Discovery_JoinNow')
    await phone.press('Continue')
    await phone.see('Start with you')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test(`${platform}: signing up for a paid group opens its membership plans`, async () => {
    backEnd.world.database.write({
      'invites/personal/shared': {communityId: 'sample-climbers', type: 'share'},
    })
    const phone = open(platform)
    await phone.see('Full Name')
    phone.openLink('zorvi://invite/shared')
    await phone.press('Join')
    await phone.see('Join Group')
    await phone.type('Full Name', 'Ada Byron')
    await phone.type('Login_PhoneNumberInput', newcomer)
    await phone.press('Login_PhoneNumberContinueButton')
    await phone.see('Login_PhoneNumberVerificationCodeInput-0')
    if (platform === 'android') {
      // The back button returns to the phone number instead of closing the modal.
      phone.goBack()
      await phone.press('Login_PhoneNumberContinueButton')
      await phone.see('Login_PhoneNumberVerificationCodeInput-0')
    }
    const code = backEnd.world.accounts.texts.at(-1)?.code ?? ''
    await phone.type('Login_PhoneNumberVerificationCodeInput-0', code)
    await phone.see('Evening climber')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test(`${platform}: two nested modals close with one press`, async () => {
    const phone = await openSignedIn(platform, leader)
    phone.openLink('zorvi://events/sample-runners/sample-weekly')
    await phone.press('Attendance')
    await phone.press('Maya Lindqvist')
    await phone.press('Add response')
    await phone.see('When did you join the group?')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test(`${platform}: an unsaved event form is still open after a link to another event of its group`, async () => {
    const phone = await openSignedIn(platform, leader)
    phone.openLink('zorvi://events/sample-runners/sample-weekly')
    await phone.press('Event_Menu')
    await phone.press('Event_Menu_Edit')
    await phone.type('Event Name', 'Old Pier Walk')
    phone.openLink('zorvi://events/sample-runners/sample-race')
    await phone.see('Harbour Half Marathon for the Lifeboats')
    await phone.press('back')
    await phone.see('Event Name', field => phone.renderer.textIn(field) === 'Old Pier Walk')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test(`${platform}: deletes the photo in view, and a link opens its screen above the photo`, async () => {
    const phone = await openSignedIn(platform, leader)
    phone.openLink('zorvi://events/sample-runners/sample-now/media')
    await phone.press('Photo 1')
    await phone.turnPage('Photo')
    await phone.press('Delete')
    await phone.see('This photo will be permanently removed.')
    await phone.press('Delete')
    const photo = (name: string) =>
      backEnd.world.database.read(`mediaAlbums/sample-now/sample-media-${name}`)
    await until(
      () => 'No photo was deleted',
      () => !photo('pier') || !photo('track'),
    )
    assert.ok(photo('pier'), 'The first photo was deleted instead of the second')
    phone.openLink(`zorvi://${chat}`)
    await phone.see('Chat_MessageInput')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test(`${platform}: going back from a form with unsaved changes asks before it discards them`, async () => {
    const phone = await openSignedIn(platform, member)
    phone.openLink('zorvi://account/profile/edit')
    await phone.type('MyProfile_AboutMeInput', 'Up before the sun')
    phone.goBack()
    await phone.press('Stay')
    const field = await phone.see('MyProfile_AboutMeInput')
    assert.equal(phone.renderer.textIn(field), 'Up before the sun')
    phone.goBack()
    await phone.press('Leave')
    await phone.see('Members')
    phone.openLink(`zorvi://${chat}`)
    await phone.see('Chat_MessageInput')
    phone.goBack()
    await phone.see('Members')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test(`${platform}: the last photo stays in view when the phone is turned`, async () => {
    const phone = await openSignedIn(platform, member)
    phone.openLink('zorvi://content/sample-runners/album/all')
    await phone.press('album-photo-10')
    await phone.see('Photo')
    phone.rotate()
    const {renderer} = phone
    await phone.see('Photo', view => {
      const {left, width} = renderer.boxOf(view)
      return Math.abs(left + width / 2 - renderer.screen.size.width / 2) < 1
    })
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test(`${platform}: a member pays for an event with a card from the native payment sheet`, async () => {
    const phone = await openSignedIn(platform, member)
    phone.wallet.hasSavedCard = true
    phone.openLink('zorvi://events/sample-runners/sample-race')
    await phone.press('Event_RsvpButton')
    await phone.press('Event_Rsvp_GoingByRegistrationType-1')
    await phone.press('EventRegistration_Registration_Next')
    await phone.press('EventRegistration_Guests_Next')
    phone.wallet.closes = true
    await phone.press('Next')
    // Closing the sheet selects no card.
    phone.wallet.closes = false
    const {agrees, number} = phone.wallet
    // The second card is declined after its bank's authentication page.
    for (const declined of ['4000000000009995', '4000002760003184']) {
      Object.assign(phone.wallet, {agrees: false, number: declined})
      await phone.press('Next')
      await phone.see('$37.37')
      await phone.press('Event_Purchase')
      // Another card has to be chosen.
      await phone.see('Event_AddCard')
    }
    Object.assign(phone.wallet, {agrees, number})
    await phone.press('Next')
    await phone.see('$37.37')
    await phone.press('Event_Purchase')
    // The host's question opens above the event.
    await phone.type('Which shirt size should we order for you?', 'M')
    await phone.press('Save')
    await phone.press('Done')
    await phone.see('Confirmed: Half marathon')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test(`${platform}: a member signs in with a code from an e-mail`, async () => {
    const phone = open(platform)
    await phone.press('Sign In')
    await phone.press("Can't find your account? Try another way.")
    await phone.press('Sign in with Email')
    await phone.type('Login_EmailInput', 'Maya <Member@Example.com>')
    await phone.press('Login_Next')
    await phone.see('Verification code')
    const code = backEnd.world.accounts.mails.at(-1)?.verificationCode
    await phone.type('Verification code', `Your code is ${code}.`)
    await phone.press('Next')
    await phone.see('Members')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })
}

const listViews = (views: View[]): View[] =>
  views.flatMap(view => [view, ...listViews(view.children)])

/** iOS only: it corrects the last word when the user presses a button. */
export const registerIosTests = () => {
  test("ios: a corrected word doesn't undo a picked mention, and is saved", async () => {
    const phone = await openSignedIn('ios', leader)
    phone.openLink(`zorvi://${chat}`)
    await phone.type('Chat_MessageInput', 'Thanks @ken', 'Thanks @Ken')
    await phone.press('Kenji Morita')
    await phone.see(
      'Chat_MessageInput',
      field => phone.renderer.textIn(field) === 'Thanks @Kenji Morita ',
    )
    phone.openLink('zorvi://account/profile/edit')
    await phone.type('MyProfile_AboutMeInput', 'Up before teh', 'Up before the')
    await phone.press('MyProfile_Save')
    await phone.see('Chat_MessageInput')
    assert.equal(backEnd.world.database.read('userSettings/sample-leader/bio'), 'Up before the')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test('ios: nobody is signed in after the app was deleted and installed again', async () => {
    const files: Files = new Map()
    const deletedApp = await openSignedIn('ios', leader, {files})
    await deletedApp.close()
    // The keychain, with Firebase's user, remains on the phone.
    const keychain = [...files].filter(([name]) => name === 'account')
    const phone = open('ios', {files: new Map(keychain)})
    await signIn(phone, member)
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  for (const [title, changes] of [
    ['disconnects it from Apple', {}],
    ['works if the user cancels signing in with Apple again', {agrees: false}],
    ['works if disconnecting it from Apple fails', {revokeToken: () => assert.fail()}],
  ] as const) {
    test(`ios: deleting an account ${title}`, async () => {
      const {accounts} = backEnd.world
      const account = accounts.findByPhoneNumber(`+1${member}`) ?? assert.fail()
      accounts.update(account, {identities: [{providerId: 'apple.com', rawId: 'any'}]})
      const phone = await openSignedIn('ios', member)
      const {apple} = phone.backEnd
      Object.assign(apple, changes)
      phone.openLink('zorvi://account/auth')
      await phone.press('Delete Account')
      await phone.type('Permanently delete account?', 'DELETE')
      await phone.press('Delete')
      await phone.see('Sign In')
      assert.equal(accounts.get(account.userId), undefined)
      assert.equal(apple.isConnected, Object.keys(changes).length > 0)
      assert.deepEqual(listErrors(phone), [])
      await phone.close()
    })
  }
}

/**
 * Android only: the system may kill the app while a picker is open, and runs the script in the background for
 * a push message. Its screen reader reads live regions.
 */
export const registerAndroidTests = () => {
  test('android: a user who refuses access to the contacts is not asked again at once', async () => {
    const phone = open('android')
    const refused = async () => ({canAskAgain: true, granted: false, status: 'denied'})
    const request = mock.fn(refused)
    phone.answers.ExpoContactsNext = {
      getPermissionsAsync: refused,
      requestPermissionsAsync: request,
    }
    await signIn(phone, leader)
    phone.openLink('zorvi://members/sample-runners')
    await phone.press('Enable')
    await phone.see('Enable Contacts')
    await setTimeout(1500)
    assert.equal(request.mock.callCount(), 1)
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test('android: a chat continues as soon as the phone is online again, and when the user returns', async () => {
    const phone = await openSignedIn('android', leader)
    phone.openLink(`zorvi://${chat}`)
    await phone.see('Chat_MessageInput')
    const receive = async (content: string) => {
      const start = Date.now()
      const message = {content, createdAt: start, ownerId: 'sample-member'}
      backEnd.world.database.write({[`messages/sample-runners/sample-general/${start}`]: message})
      await phone.see(content)
      assert.ok(Date.now() - start < reconnectDelay)
    }
    phone.setOnline(false)
    await setTimeout(eventDelay)
    phone.setOnline(true)
    await receive('The bridge is open')

    phone.moveTo('background')
    await setTimeout(eventDelay)
    phone.clock.ahead += 3_600_000
    phone.moveTo('active')
    await receive('Who is coming?')
    await phone.close()
  })

  test('android: the app is in the new language after the user has changed that of the phone', async () => {
    const phone = await openSignedIn('android', leader)
    phone.closeScreen()
    const [locale] = Object(phone.answers.ExpoLocalization).getLocales
    locale.languageTag = 'ja-JP'
    phone.openScreen()
    await phone.see('メンバー')
    assert.equal(phone.notifications.readChannelNames().eventsNew, '新しいイベント')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test('android: a registration that a link has covered continues when the user returns to its tab', async () => {
    const phone = await openSignedIn('android', member)
    phone.openLink('zorvi://events/sample-runners/sample-race')
    await phone.press('Event_RsvpButton')
    await phone.press('Event_Rsvp_GoingByRegistrationType-1')
    await phone.press('EventRegistration_Registration_Next')
    await phone.press('Add a guest')
    phone.openLink(`zorvi://${chat}`)
    await phone.see('Chat_MessageInput')
    await phone.press('back')
    await phone.press('Events')
    await phone.press("Don't leave")
    await phone.see('Delete #1')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test('android: a new user registers without typing the code, because the phone reads it', async () => {
    const phone = open('android')
    await phone.type('Full Name', 'Ada Byron')
    await phone.type('Login_PhoneNumberInput', newcomer)
    await phone.press('Login_PhoneNumberContinueButton')
    await phone.see('Login_PhoneNumberVerificationCodeInput-0')
    phone.backEnd.readCode(lastText())
    await phone.see('Create group')
    const {accounts, database} = backEnd.world
    const userId = accounts.findByPhoneNumber(`+1${newcomer}`)?.userId
    assert.equal(database.read(`userSettings/${userId}/fullName`), 'Ada Byron')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test('android: the user can enter the code after leaving the app while it was being sent', async () => {
    const phone = open('android')
    await phone.press('Sign In')
    await phone.type('Login_PhoneNumberInput', member)
    const {texts} = backEnd.world.accounts
    await phone.press('Login_PhoneNumberContinueButton')
    phone.moveTo('background')
    await until(
      () => 'No code was sent',
      () => backEnd.world.accounts.texts.at(-1) !== texts.at(-1),
    )
    await setTimeout(eventDelay)
    phone.moveTo('active')
    await phone.type('Login_PhoneNumberVerificationCodeInput-0', '123456')
    await phone.see('Members')
    await phone.close()
  })

  test('android: a code that arrives after the user has left the form doesn’t sign them in', async () => {
    const phone = open('android')
    await phone.type('Full Name', 'Ada Byron')
    await phone.type('Login_PhoneNumberInput', newcomer)
    await phone.press('Login_PhoneNumberContinueButton')
    await phone.see('Login_PhoneNumberVerificationCodeInput-0')
    await phone.press('Login_Back')
    await phone.press('Sign In')
    phone.backEnd.readCode(lastText())
    await setTimeout(signInDelay)
    assert.equal(backEnd.world.accounts.findByPhoneNumber(`+1${newcomer}`), undefined)
    await phone.close()
  })

  test('android: a code for an earlier phone number doesn’t sign in after the user has corrected the number', async () => {
    const phone = open('android')
    await phone.press('Sign In')
    await phone.type('Login_PhoneNumberInput', leader)
    await phone.press('Login_PhoneNumberContinueButton')
    await phone.see('Login_PhoneNumberVerificationCodeInput-0')
    const earlier = lastText()
    const lastSignIn = () => backEnd.world.accounts.findByPhoneNumber(`+1${leader}`)?.lastLoginAt
    const before = lastSignIn()
    await phone.press('Login_Back')
    await phone.type('Login_PhoneNumberInput', member)
    await phone.press('Login_PhoneNumberContinueButton')
    await phone.see('Login_PhoneNumberVerificationCodeInput-0')
    phone.backEnd.readCode(earlier)
    await setTimeout(signInDelay)
    assert.equal(lastSignIn(), before)
    phone.backEnd.readCode(lastText())
    await phone.see('Members')
    phone.openLink('zorvi://account/auth')
    await phone.see(`+1${member}`)
    await phone.close()
  })

  test('android: an invitation opens after the unused database client has disconnected', async () => {
    backEnd.world.database.write({
      'invites/personal/shared': {communityId: 'sample-runners', type: 'share'},
    })
    const phone = open('android')
    await phone.see('Full Name')
    phone.openLink('zorvi://invite/missing')
    await phone.see('Back')
    await setTimeout(2 * idleTimeout)
    phone.openLink('zorvi://invite/shared')
    await phone.see('Accept invite')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  const restartAfterKill = async (buttons: string[], options?: Options) => {
    const files: Files = new Map()
    const phone = await openSignedIn('android', leader, {files})
    phone.openLink(`zorvi://${chat}`)
    phone.stay.isForever = true
    for (const button of buttons) await phone.press(button)
    await until(() => 'The camera or the photo picker has not opened', phone.isInBackground)
    await phone.close()
    return open('android', {files, ...options})
  }

  test('android: a photo is sent even if the app was killed while the camera was open', async () => {
    const start = Date.now()
    const phone = await restartAfterKill(['More', 'Camera', 'Photo'])
    await until(
      () => 'The photo never arrived',
      () => readChat().some(({createdAt, media}) => media && createdAt >= start),
    )
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test('android: picking a photo in another chat discards the one taken before the app was killed', async () => {
    const start = Date.now()
    const openedWith = 'zorvi://topics/sample-runners/sample-saturdays'
    const phone = await restartAfterKill(['More', 'Camera', 'Photo'], {openedWith})
    await phone.press('Photos and videos')
    await phone.press('Send')
    phone.openLink(`zorvi://${chat}`)
    await phone.see('General')
    await phone.type('Chat_MessageInput', 'Where is it?')
    await phone.press('Send')
    await phone.see('Where is it?')
    const sent = readChat().filter(({createdAt}) => createdAt >= start)
    assert.deepEqual([sent.length, sent.some(({media}) => media)], [1, false])
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test('android: if the app was killed while picking a photo, it reopens the chat', async () => {
    const phone = await restartAfterKill(['Photos and videos'])
    await phone.see('Chat_MessageInput')
    assert.deepEqual(listErrors(phone), [])
    await phone.close()
  })

  test('android: a notification opens its chat when the script is already running for a push message', async () => {
    backEnd.world.database.write({'userDevices/sample-leader/any/notificationToken': 'any'})
    const files: Files = new Map()
    const phone = await openSignedIn('android', leader, {files})
    await phone.close()
    const closed = open('android', {files, isClosed: true})
    closed.notifications.receive(createPushToLeader('While it is closed'))
    closed.notifications.press(await closed.notifications.see())
    closed.openScreen()
    await closed.see('Chat_MessageInput')
    assert.deepEqual(listErrors(closed), [])
    await closed.close()
  })

  test('android: the screen reader reads messages that appear', async () => {
    const phone = await openSignedIn('android', member)
    // React Native leaves out collapsable views that draw nothing, and their live region with them.
    const isRead = (text: string) =>
      listViews(phone.renderer.views()).some(
        view =>
          view.props.accessibilityLiveRegion === 'polite' &&
          (view.name === 'RCTText' || view.props.collapsable === false) &&
          textOf(view).includes(text),
      )
    phone.openLink('zorvi://account/auth/login')
    await phone.type('New Email', 'new@example.com')
    await phone.press('Save')
    await phone.see('Emails do not match')
    assert.ok(isRead('Emails do not match'))
    await phone.close()
  })
}
