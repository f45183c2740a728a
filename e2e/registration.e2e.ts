import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import {openWorld} from './app.ts'

let world: Awaited<ReturnType<typeof openWorld>>
before(async () => {
  world = await openWorld()
})
after(() => world.close())

const leader = '+12025550101'
const member = '+12025550102'
const read = <T>(path: string) => world.world.database.read<T>(path)

test('whoever registers is told so, and stands in the host’s open list', async () => {
  const path = '/events/sample-runners/sample-weekly'
  const host = await world.openPhone(path, {signedInAs: leader})
  await host.getByTestId('Event_Back').waitFor()
  const page = await world.openPhone(path, {signedInAs: member})
  await page.getByTestId('Event_RsvpButton').click()
  await page.getByTestId('Event_Rsvp_GoingByRegistrationType-1').click()
  await page.getByTestId('EventRegistration_Registration_Next').click()
  await page.getByText("You're registered!").waitFor()
  await page.getByTestId('EventRegistration_AddToCalendar_Next').click()
  await page
    .getByText(/registered/i)
    .first()
    .waitFor()
  await host.getByText('Kenji Morita').first().waitFor()
})

test('a party pays once, answers the hosts’ question, and keeps what it typed', async () => {
  const page = await world.openPhone('/events/sample-runners/sample-race', {signedInAs: member})
  await page.getByTestId('Event_RsvpButton').click()
  await page.getByTestId('Event_Rsvp_GoingByRegistrationType-1').click()
  await page.getByTestId('EventRegistration_Registration_Next').click()
  await page.getByTestId('Event_GuestAddButton').click()
  await page.getByTestId('EventRegistration_Guests_Next').click()
  await page.getByText('Required', {exact: true}).waitFor()
  await page.getByTestId('Event_GuestNameInput-1').fill('Ann Lee')
  // The button passes over what looks like one press made twice.
  await page.waitForTimeout(1000)
  await page.getByTestId('EventRegistration_Guests_Next').click()

  await page.getByTestId('Event_AddCard').click()
  await page.getByTestId('card-number').fill('4242424242424242')
  await page.getByTestId('card-expiry').fill('1240')
  await page.getByTestId('card-cvc').fill('123')
  await page.getByTestId('payment-sheet-submit').click()
  await page.getByTestId('Event_PriceTotal').getByText('$53.25').waitFor()
  await page.getByTestId('Event_Purchase').click()

  const answer = page.getByTestId('Event_RsvpMessageInput')
  await answer.waitFor()
  // The checkout that goes away takes the focus along.
  await page.waitForTimeout(500)
  await answer.pressSequentially('Medium, please', {delay: 60})
  // The record of what was paid has arrived by now.
  assert.equal(await answer.inputValue(), 'Medium, please')
  await page.getByTestId('Event_RsvpMessageSave').click()
  await page.getByTestId('EventRegistration_AddToCalendar_Next').click()

  const {going, guests, message} =
    read<{going: string; guests: object; message: string}>(
      'eventAttendance/v2/sample-race/sample-member',
    ) ?? {}
  assert.deepEqual([going, message], ['yes', 'Medium, please'])
  assert.equal(Object.keys(guests ?? {}).length, 1)
  const payment = 'stripe/eventPayments/sample-runners/sample-race/sample-member'
  assert.equal(read(`${payment}/status`), 'scheduled')
})

test('offline, a registration fails at once and can be tried again', async () => {
  const page = await world.openPhone('/events/sample-runners/sample-full', {signedInAs: member})
  await page.getByTestId('Event_RsvpButton').click()
  await page.getByTestId('Event_Rsvp_Interested').click()
  await page.context().setOffline(true)
  await page.getByTestId('EventRegistration_Registration_Next').click()
  await page.getByTestId('Event_Rsvp_Error').waitFor()
  await page.context().setOffline(false)
  await page.getByTestId('Event_RsvpButton').click()
  await page.getByTestId('EventRegistration_Registration_Next').click()
  await page.getByTestId('EventRegistration_AddToCalendar_Next').waitFor()
})
