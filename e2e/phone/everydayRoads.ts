/**
 * Walks a short road on the scripts that phones get, as `npm run build:phones` has left them. Once more
 * without building, and with all that the app logs:
 *   PHONE_LOG=1 npx node --test --test-force-exit e2e/phone/ios.e2e.ts
 */
import assert from 'node:assert/strict'
import {globSync} from 'node:fs'
import {join} from 'node:path'
import {after, before, beforeEach, test} from 'node:test'
import {setTimeout} from 'node:timers/promises'
import {notifyPeople} from '../../packages/emulators/src/notifications/notifyPeople.ts'
import {startOnFreePorts} from '../../packages/emulators/src/startOnFreePorts.ts'
import {addSamples} from '../../packages/emulators/src/samples/addSamples.ts'
import {root} from '../../scripts/run.ts'
import type {Platform} from './declarations/libraries.ts'
import type {Push} from './notifications.ts'
import {type Files, startPhone} from './phone.ts'
import {until} from './until.ts'

const scripts = join(root, '.cache/phones')

/** One screen of each area, and what stands there. */
const screens = {
  'account/payments': 'Payment Method',
  'account/profile/edit': 'First Name',
  'content/sample-runners/album/all': 'All Photos',
  directs: 'Kenji Morita',
  'events/sample-runners/add': 'Event Name',
  'events/sample-runners/sample-race/edit': 'Asia/Tokyo · GMT+9',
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
  // The member has a changed waiver to sign, which would stand before their home.
  backEnd.world.database.write({
    'eSignDocuments/byCommunity/sample-exchange': null,
    'events/v2/sample-race/timezone': 'Asia/Tokyo',
  })
})
after(() => backEnd.stop())

const leader = '2025550101'
const member = '2025550102'
const newcomer = '2025550177'

type Options = Partial<Parameters<typeof startPhone>[0]>

const open = (platform: Platform, options: Options = {}) => {
  const [script = ''] = globSync(`**/${platform}/*.js`, {cwd: scripts})
  const ports = {...backEnd.ports}
  return startPhone({platform, ports, script: join(scripts, script), ...options})
}

const openSignedIn = async (platform: Platform, number: string, options?: Options) => {
  const phone = open(platform, options)
  await phone.press('Sign In')
  await phone.type('Login_PhoneNumberInput', number)
  await phone.press('Login_PhoneNumberContinueButton')
  await phone.type('Login_PhoneNumberVerificationCodeInput-0', '123456')
  await phone.see('Members')
  return phone
}

/** What would end the app, and windows that don't come or don't go. */
const faultsOf = ({failures, renderer}: ReturnType<typeof open>) => [
  ...failures,
  ...renderer.windows.faults,
]

/** What the script takes to hear of something. */
const moment = 100

const chat = 'topics/sample-runners/sample-general'
type Message = {createdAt: number; media?: object}
const readChat = () => {
  const path = 'messages/sample-runners/sample-general'
  return Object.values(backEnd.world.database.read<Record<string, Message>>(path) ?? {})
}

/** As the back end tells a leader of a message. */
const writeToLeader = (body: string) => {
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

/** What the phone's library refuses: no channel, no person, and a null. */
const withoutDetails = ({data}: Push): Push => {
  const {android, channelId: _, ...description} = JSON.parse(data.notification ?? '')
  const {messages} = android.style
  const bare = {groupId: android.groupId, style: {messages, type: android.style.type}}
  const details = {...description.data, channelId: null}
  return {data: {notification: JSON.stringify({...description, android: bare, data: details})}}
}

/** One phone's roads, so that both phones can walk at once. */
export const walkEverydayRoads = (platform: Platform) => {
  test(`${platform}: a leader signs in, writes where a link leads, copies that, and finds every area`, async () => {
    const phone = await openSignedIn(platform, leader)
    phone.openLink(`zorvi://${chat}`)
    const start = Date.now()
    await phone.press('Photos and videos')
    await phone.press('Send')
    await until(
      () => 'The photo never arrived',
      () => readChat().some(({createdAt, media}) => media && createdAt >= start),
    )
    await phone.type('Chat_MessageInput', `Hello from ${platform}`)
    await phone.press('Send')
    await phone.press(`Hello from ${platform}`)
    if (platform === 'android') {
      // It lets go of the message before it leaves the chat.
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
    assert.deepEqual(faultsOf(phone), [])
    await phone.close()
  })

  test(`${platform}: pushes are shown and lead to their chat, until the person has left`, async () => {
    backEnd.world.database.write({'userDevices/sample-leader/any/notificationToken': 'any'})
    const files: Files = new Map()
    const phone = await openSignedIn(platform, leader, {files})
    phone.notifications.receive(writeToLeader('While the app is in use'))
    phone.notifications.press(await phone.notifications.see())
    await phone.see('Chat_MessageInput')
    await phone.press('back')
    phone.moveTo('background')
    const texts = ['I <3 this group & you,\nsee you at 7', 'While it is aside']
    for (const text of texts) {
      phone.notifications.receive(withoutDetails(writeToLeader(text)))
      await phone.notifications.see(text)
    }
    phone.notifications.press(await phone.notifications.see())
    phone.moveTo('active')
    await phone.see('Chat_MessageInput')
    await phone.close()

    const closed = open(platform, {files, isClosed: true})
    closed.notifications.receive(withoutDetails(writeToLeader('While it is closed')))
    const openedBy = await closed.notifications.see()
    await closed.close()

    const again = open(platform, {files, openedBy})
    await again.see('Chat_MessageInput')
    again.openLink('zorvi://signout')
    await again.see('Sign In')
    await again.close()
    const last = open(platform, {files})
    await last.see('Sign In')
    const failures = [phone, closed, again, last].flatMap(faultsOf)
    assert.deepEqual([failures, last.notifications.shown.size], [[], 0])
    await last.close()
  })

  test(`${platform}: what was shown while the app was in use still leads there when it is closed`, async () => {
    backEnd.world.database.write({'userDevices/sample-leader/any/notificationToken': 'any'})
    const files: Files = new Map()
    const phone = await openSignedIn(platform, leader, {files})
    phone.notifications.receive(writeToLeader('Later'))
    const openedBy = await phone.notifications.see('Later')
    await phone.close()
    const again = open(platform, {files, openedBy})
    await again.see('Chat_MessageInput')
    await again.close()
  })

  test(`${platform}: whoever leaves to read the code comes back to its field`, async () => {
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
    assert.deepEqual(faultsOf(phone), [])
    await phone.close()
  })

  test(`${platform}: a new address signs in once its code is entered, also after the app was closed`, async () => {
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
    assert.deepEqual([phone, again].flatMap(faultsOf), [])
    await again.close()
  })

  test(`${platform}: an update waits until a photo is picked, and then leads back to the chat`, async () => {
    const files: Files = new Map()
    const openedWith = 'zorvi://members/sample-runners'
    const phone = await openSignedIn(platform, leader, {files, hasUpdate: true, openedWith})
    phone.openLink(`zorvi://${chat}`)
    await phone.see('Chat_MessageInput')
    await until(
      () => 'No update was fetched',
      () => phone.downloads.length > 0,
    )
    await setTimeout(moment)
    phone.stay.time = 60_000
    const start = Date.now()
    await phone.press('Photos and videos')
    await phone.press('Send')
    await until(
      () => 'The photo never arrived',
      () => readChat().some(({createdAt, media}) => media && createdAt >= start),
    )
    assert.deepEqual([faultsOf(phone), phone.restarts], [[], []])
    phone.moveTo('background')
    await setTimeout(moment)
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

  test(`${platform}: the next window on the same script shows what was open, or what a link asks for`, async () => {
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
    assert.deepEqual(faultsOf(phone), [])
    await phone.close()
  })

  test(`${platform}: whoever was inside reads on without a line`, async () => {
    const files: Files = new Map()
    const phone = await openSignedIn(platform, leader, {files})
    await phone.see('Announcements')
    phone.moveTo('background')
    // The system leaves it a moment to write down what it knows.
    await setTimeout(1000)
    await phone.close()
    const again = open(platform, {files})
    again.setOnline(false)
    await again.see('Announcements')
    await again.close()
  })

  test(`${platform}: a newcomer registers and joins a group`, async () => {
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
    assert.deepEqual(faultsOf(phone), [])
    await phone.close()
  })

  test(`${platform}: whoever signs up for a paid group goes on to its memberships`, async () => {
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
      // Back to the number, as by the arrow, and not out of the window.
      phone.goBack()
      await phone.press('Login_PhoneNumberContinueButton')
      await phone.see('Login_PhoneNumberVerificationCodeInput-0')
    }
    const code = backEnd.world.accounts.texts.at(-1)?.code ?? ''
    await phone.type('Login_PhoneNumberVerificationCodeInput-0', code)
    await phone.see('Evening climber')
    assert.deepEqual(faultsOf(phone), [])
    await phone.close()
  })

  test(`${platform}: two windows, one on the other, close with one press`, async () => {
    const phone = await openSignedIn(platform, leader)
    phone.openLink('zorvi://events/sample-runners/sample-weekly')
    await phone.press('Attendance')
    await phone.press('Maya Lindqvist')
    await phone.press('Add response')
    await phone.see('When did you join the group?')
    assert.deepEqual(faultsOf(phone), [])
    await phone.close()
  })

  test(`${platform}: the photo in view is deleted, and what a link opens stands before it`, async () => {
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
    assert.ok(photo('pier'), 'the first photo was deleted in place of the second')
    phone.openLink(`zorvi://${chat}`)
    await phone.see('Chat_MessageInput')
    assert.deepEqual(faultsOf(phone), [])
    await phone.close()
  })

  test(`${platform}: a member pays for an event with a card of the phone's own sheet`, async () => {
    const phone = await openSignedIn(platform, member)
    phone.wallet.hasSavedCard = true
    phone.openLink('zorvi://events/sample-runners/sample-race')
    await phone.press('Event_RsvpButton')
    await phone.press('Event_Rsvp_GoingByRegistrationType-1')
    await phone.press('EventRegistration_Registration_Next')
    await phone.press('EventRegistration_Guests_Next')
    phone.wallet.closes = true
    await phone.press('Next')
    // Who closes the sheet has chosen nothing.
    phone.wallet.closes = false
    await phone.press('Next')
    await phone.see('$37.37')
    await phone.press('Event_Purchase')
    // The hosts' question stands over the event.
    await phone.type('Which shirt size should we order for you?', 'M')
    await phone.press('Save')
    await phone.press('Done')
    await phone.see('Confirmed: Half marathon')
    assert.deepEqual(faultsOf(phone), [])
    await phone.close()
  })
}

/** Only Android ends what lies behind a picker, and runs a script for a push alone. */
export const walkAndroidRoads = () => {
  const endAppBehind = async (buttons: string[], options?: Options) => {
    const files: Files = new Map()
    const phone = await openSignedIn('android', leader, {files})
    phone.openLink(`zorvi://${chat}`)
    phone.stay.isForever = true
    for (const button of buttons) await phone.press(button)
    await phone.close()
    return open('android', {files, ...options})
  }

  test('android: a photo still comes into its chat when the app was ended behind the camera', async () => {
    const start = Date.now()
    const phone = await endAppBehind(['More', 'Camera', 'Photo'])
    await until(
      () => 'The photo never arrived',
      () => readChat().some(({createdAt, media}) => media && createdAt >= start),
    )
    assert.deepEqual(faultsOf(phone), [])
    await phone.close()
  })

  test('android: who chooses a photo in another chat has given up what the camera took', async () => {
    const start = Date.now()
    const openedWith = 'zorvi://topics/sample-runners/sample-saturdays'
    const phone = await endAppBehind(['More', 'Camera', 'Photo'], {openedWith})
    await phone.press('Photos and videos')
    await phone.press('Send')
    phone.openLink(`zorvi://${chat}`)
    await phone.see('General')
    await phone.type('Chat_MessageInput', 'Where is it?')
    await phone.press('Send')
    await phone.see('Where is it?')
    const sent = readChat().filter(({createdAt}) => createdAt >= start)
    assert.deepEqual([sent.length, sent.some(({media}) => media)], [1, false])
    assert.deepEqual(faultsOf(phone), [])
    await phone.close()
  })

  test('android: who chose a photo while the app was ended is back in the chat', async () => {
    const phone = await endAppBehind(['Photos and videos'])
    await phone.see('Chat_MessageInput')
    assert.deepEqual(faultsOf(phone), [])
    await phone.close()
  })

  test('android: a push has started the script, and its notification opens the chat on it', async () => {
    backEnd.world.database.write({'userDevices/sample-leader/any/notificationToken': 'any'})
    const files: Files = new Map()
    const phone = await openSignedIn('android', leader, {files})
    await phone.close()
    const closed = open('android', {files, isClosed: true})
    closed.notifications.receive(writeToLeader('While it is closed'))
    closed.notifications.press(await closed.notifications.see())
    closed.openScreen()
    await closed.see('Chat_MessageInput')
    assert.deepEqual(faultsOf(closed), [])
    await closed.close()
  })
}
