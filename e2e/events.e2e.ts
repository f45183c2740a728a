import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {Page} from 'playwright-core'
import {saveEvent} from '../packages/emulators/src/events/saveEvent.ts'
import {control, openApp, tap} from './app.ts'

const [leader, neighbour] = ['+12025550101', 'sample-neighbour-01']

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const card = (page: Page, eventId: string) =>
  page.getByTestId(`event-card-${eventId}`).filter({visible: true}).first()
const topOf = async (page: Page, eventId: string) =>
  Math.round((await card(page, eventId).boundingBox())?.y ?? 0)

/** Where a card stands once the list has come to rest: under load that takes longer. */
const restingTop = async (page: Page, eventId: string) => {
  let [last, top] = [NaN, await topOf(page, eventId)]
  while (top !== last) {
    await page.waitForTimeout(500)
    ;[last, top] = [top, await topOf(page, eventId)]
  }
  return top
}

test('the list stands at the present, and one step back returns to the same place', async () => {
  const page = await app.openPhone('/events/sample-runners', {signedInAs: leader})
  await card(page, 'sample-now').waitFor()
  await restingTop(page, 'sample-now')
  await page.mouse.move(200, 500)
  await page.mouse.wheel(0, -700)
  await card(page, 'sample-long-run-03').waitFor()
  const before = await restingTop(page, 'sample-long-run-03')
  await card(page, 'sample-long-run-03').dblclick()
  await page.waitForURL('**/events/sample-runners/sample-long-run-03')
  await page.goBack()
  await page.waitForURL('**/events/sample-runners')
  assert.equal(await restingTop(page, 'sample-long-run-03'), before)
})

test('an invitation among one’s own events leads back to them', async () => {
  const page = await app.openPhone('/myEvents', {signedInAs: leader})
  await tap(control(page, 'PendingEvent_Item-1'))
  await page.waitForURL('**/event/sample-personal')
  await tap(control(page, 'Event_Back'))
  await page.waitForURL('**/myEvents')
})

test('who waits for a place hears at once that there is one', async () => {
  const {database} = app.world
  const answer = (since: number) => ({
    going: 'yes',
    guests: {friend: {fullName: 'A friend'}},
    timestampLastModified: since,
  })
  saveEvent(database, 'small', {
    attendanceCapacity: 3,
    communityId: 'sample-runners',
    name: 'Three places',
    timestamp: Date.now() + 3_600_000,
  })
  database.write({
    [`eventAttendance/v2/small/${neighbour}`]: answer(1),
    'eventAttendance/v2/small/sample-leader': answer(2),
  })
  const page = await app.openPhone('/events/sample-runners', {signedInAs: leader})
  await card(page, 'small').getByText('You are #1 on the waitlist.').waitFor()
  database.write({[`eventAttendance/v2/small/${neighbour}`]: null})
  await card(page, 'small').getByText('You are confirmed!').waitFor()
})
