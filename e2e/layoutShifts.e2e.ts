import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {Page} from 'playwright-core'
import {samplePeople} from '../packages/emulators/src/samples/samplePeople.ts'
import {openApp} from './app.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

type Shift = {hadRecentInput: boolean; sources: {node: Node | null}[]; value: number}

/** The sum of layout shifts without user input since the page opened, and the texts that moved. */
const readShifts = async (page: Page) => {
  await page.waitForLoadState('networkidle')
  // That ignores the database's connection. If a page is reloaded before it has loaded, the device has only
  // cached a part of it.
  await page.waitForFunction(() => !document.querySelector('[aria-busy="true"]'))
  return page.evaluate(async () => {
    const shifts: Shift[] = []
    const note = (entries: PerformanceEntryList) => shifts.push(...(entries as unknown as Shift[]))
    const observer = new PerformanceObserver(list => note(list.getEntries()))
    observer.observe({buffered: true, type: 'layout-shift'})
    await new Promise(resolve => setTimeout(resolve, 500))
    const own = shifts.filter(({hadRecentInput}) => !hadRecentInput)
    return {
      moved: own.flatMap(({sources}) => sources.map(({node}) => node?.textContent?.slice(0, 40))),
      sum: own.reduce((sum, {value}) => sum + value, 0),
    }
  })
}

const expectNoLayoutShift = async (page: Page, path: string, phone: 'new' | 'old') => {
  const {moved, sum} = await readShifts(page)
  assert.ok(
    sum < 0.05,
    `${path} on the ${phone} phone: layout shift of ${sum.toFixed(3)} by ${moved.join('; ')}`,
  )
}

const {leader, member} = samplePeople
const tabs = ['events', 'feed', 'groupSettings', 'members', 'topics']
const areas = ['/account', '/directs', '/g', '/inbox', '/myEvents']
const pages = ['/groupSettings/sample-runners/welcome', '/members/sample-runners/sample-member']

for (const [who, person, paths] of [
  ['a leader', leader, [...tabs.map(tab => `/${tab}/sample-runners`), ...areas, ...pages]],
  [
    'a member',
    member,
    ['/groupSettings/sample-runners', '/members/sample-runners', '/g/sample-climbers'],
  ],
] as const) {
  test(`pages load without layout shifts for ${who}, on a new device and with cached data`, async () => {
    for (const path of paths) {
      const page = await app.openPhone(path, {signedInAs: person.phoneNumber})
      for (const phone of ['new', 'old'] as const) {
        if (phone === 'old') await page.reload()
        await expectNoLayoutShift(page, path, phone)
      }
      await page.context().close()
    }
  })
}

test('the messages of a long topic appear at the same time, even if the updates between them load earlier', async () => {
  const threadId = 'sample-saturdays'
  app.world.database.write({
    [`threadUpdates/sample-runners/${threadId}/renamed`]: {
      updateTimestamp: Date.now(),
      updateTriggerUserId: leader.userId,
      updateType: 'title_updated',
    },
  })
  const page = await app.openPhone('/account', {signedInAs: member.phoneNumber})
  await page.context().routeWebSocket(/.*/, socket => {
    const server = socket.connectToServer()
    socket.onMessage(message => {
      const isLate = String(message).includes(`/messages/sample-runners/${threadId}`)
      setTimeout(() => server.send(message), isLate ? 1000 : 0)
    })
  })
  const path = `/topics/sample-runners/${threadId}`
  await page.goto(new URL(path, page.url()).href)
  await page.getByText('It always does.').last().waitFor()
  await expectNoLayoutShift(page, path, 'new')
  await page.context().close()
})
