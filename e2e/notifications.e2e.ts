import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import {notifyPeople} from '../packages/emulators/src/notifications/notifyPeople.ts'
import {openApp} from './app.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const until = async <Value>(read: () => Promise<Value>, isWanted: (value: Value) => boolean) => {
  for (let attempt = 0; ; attempt += 1) {
    const value = await read()
    if (isWanted(value) || attempt === 200) return value
    await new Promise(resolve => setTimeout(resolve, 100))
  }
}

test('messages of one chat are grouped in a notification, which opens the chat', async () => {
  const page = await app.openPhone('/members/sample-runners', {
    permissions: ['notifications'],
    signedInAs: '+12025550102',
  })
  const devices = async () =>
    app.world.database.read<Record<string, object>>('userDevices/sample-member')
  await until(devices, found =>
    Object.values(found ?? {}).some(device => 'notificationToken' in device),
  )
  const readShown = () =>
    page.evaluate(async () => {
      const worker = await navigator.serviceWorker.getRegistration()
      return (await worker?.getNotifications())?.map(({body}) => body) ?? []
    })
  const write = (body: string) => {
    notifyPeople(app.world, {
      body,
      channelId: 'chatsNewCommunityMessage',
      communityId: 'sample-runners',
      deepLink: '/topics/sample-runners/sample-carpool',
      inboxId: 'thread_coffee',
      notificationType: 'Chat_NewMessage',
      senderId: 'sample-leader',
      threadId: 'coffee',
      threadType: 'communityThread',
      title: 'Coffee',
      userIds: ['sample-leader', 'sample-member'],
    })
    return until(readShown, bodies => bodies.some(shown => shown.includes(body)))
  }
  // `write` waits, because a busy browser lists a notification a moment after it was shown.
  assert.deepEqual(await write('Who brings coffee?'), ['Who brings coffee?'])
  assert.deepEqual(await write('5*3*2 = 30 cups'), ['Who brings coffee?\n5*3*2 = 30 cups'])

  const worker = page.context().serviceWorkers()[0]!
  await worker.evaluate(async () => {
    const scope = globalThis as unknown as {
      dispatchEvent: (event: Event) => void
      registration: ServiceWorkerRegistration
    }
    const [notification] = await scope.registration.getNotifications()
    const event = Object.assign(new Event('notificationclick'), {
      notification,
      waitUntil: () => undefined,
    })
    scope.dispatchEvent(event)
  })
  await page.waitForURL('**/topics/sample-runners/sample-carpool')
  assert.deepEqual(await readShown(), [])
  // The chat is on another tab: going back returns to the previous page.
  await page.goBack()
  await page.waitForURL('**/members/sample-runners')
  // Messages aren't Markdown.
  const inbox = await app.openPhone('/inbox', {signedInAs: '+12025550102'})
  await inbox.getByText('5*3*2 = 30 cups').waitFor()
})

test('a notification that is pressed above new questions opens once they are answered', async () => {
  const answers = 'communityMemberPrivateInfo/sample-runners/sample-member'
  const questions = 'communityProfiles/sample-runners/newMemberSettings'
  const page = await app.openPhone('/members/sample-runners', {signedInAs: '+12025550102'})
  await page.getByTestId('Members_FilterInput').waitFor()
  app.world.database.write({[questions]: {birthDate: true}})
  await page.getByTestId('PrivateInfo_BirthYear').waitFor()
  await page.evaluate(() => {
    const data = {deepLink: '/topics/sample-runners/sample-carpool', id: 'pressed'}
    const press = new MessageEvent('message', {data: {pressedNotification: {data}}})
    navigator.serviceWorker.dispatchEvent(press)
  })
  await page.waitForURL('**/topics/sample-runners/sample-carpool')
  app.world.database.write({[answers]: {birthDate: '1985-02-03'}})
  await page.getByRole('heading', {name: 'Rides to races'}).waitFor()
})
