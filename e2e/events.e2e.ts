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

/** The position of a card when the list has stopped moving, which takes longer on a busy machine. */
const getSettledTop = async (page: Page, eventId: string) => {
  let [last, top] = [NaN, await topOf(page, eventId)]
  while (top !== last) {
    await page.waitForTimeout(500)
    ;[last, top] = [top, await topOf(page, eventId)]
  }
  return top
}

test('the list starts at the current events, and going back restores its position', async () => {
  const page = await app.openPhone('/events/sample-runners', {signedInAs: leader})
  await card(page, 'sample-now').waitFor()
  await getSettledTop(page, 'sample-now')
  await page.mouse.move(200, 500)
  await page.mouse.wheel(0, -700)
  await card(page, 'sample-long-run-03').waitFor()
  const before = await getSettledTop(page, 'sample-long-run-03')
  await card(page, 'sample-long-run-03').dblclick()
  await page.waitForURL('**/events/sample-runners/sample-long-run-03')
  await page.goBack()
  await page.waitForURL('**/events/sample-runners')
  assert.equal(await getSettledTop(page, 'sample-long-run-03'), before)
})

test('the calendar opens at the current month, also if the list was loaded in the previous one', async () => {
  const page = await app.openPhone('/events/sample-runners', {signedInAs: leader})
  await card(page, 'sample-now').waitFor()
  const now = new Date()
  const nextMonth = new Date(now.getFullYear(), now.getMonth() + 1, 15)
  await page.clock.setFixedTime(nextMonth)
  await tap(control(page, 'Events_CalendarToggle'))
  const title = nextMonth.toLocaleDateString('en-US', {month: 'long', year: 'numeric'})
  await page.getByRole('heading', {name: title}).waitFor()
})

test('going back from an invitation opened in My Events returns there', async () => {
  const page = await app.openPhone('/myEvents', {signedInAs: leader})
  await tap(control(page, 'PendingEvent_Item-1'))
  await page.waitForURL('**/event/sample-personal')
  await tap(control(page, 'Event_Back'))
  await page.waitForURL('**/myEvents')
})

test('My Events follows a personal event that is moved, then deleted', async () => {
  const {database} = app.world
  const event = {
    hostUserIds: {[neighbour]: true},
    name: 'Picnic',
    ownerId: neighbour,
    timestamp: Date.now() + 3_600_000,
  }
  saveEvent(database, 'picnic', event)
  database.write({'eventAttendance/v2/picnic/sample-leader': {going: 'yes'}})
  const page = await app.openPhone('/myEvents', {signedInAs: leader})
  await page.getByText('Picnic').waitFor()
  saveEvent(database, 'picnic', {...event, name: 'Late picnic'})
  await page.getByText('Late picnic').waitFor()
  saveEvent(database, 'picnic', null)
  await page.getByText('Late picnic').waitFor({state: 'detached'})
})

test('a user on the waitlist sees immediately that they got a place', async () => {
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
