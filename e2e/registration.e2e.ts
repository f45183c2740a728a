import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import {DAY} from '../packages/emulators/src/durations.ts'
import {saveEvent} from '../packages/emulators/src/events/saveEvent.ts'
import {
  authenticateIntent,
  confirmIntent,
  createCustomer,
  createIntent,
  createPaymentMethod,
} from '../packages/emulators/src/payments/provider/provider.ts'
import type {CardBehaviour} from '../packages/emulators/src/payments/provider/testCards.ts'
import {samplePeople} from '../packages/emulators/src/samples/samplePeople.ts'
import {openApp, tap, topControl} from './app.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const leader = '+12025550101'
const member = '+12025550102'
const read = <T>(path: string) => app.world.database.read<T>(path)

test("a registered user sees a confirmation and appears in the host's open attendance list", async () => {
  const path = '/events/sample-runners/sample-weekly'
  const host = await app.openPhone(path, {signedInAs: leader})
  await host.getByTestId('Event_Back').waitFor()
  const page = await app.openPhone(path, {signedInAs: member})
  await tap(page.getByTestId('Event_RsvpButton'))
  await tap(page.getByTestId('Event_Rsvp_GoingByRegistrationType-1'))
  await tap(page.getByTestId('EventRegistration_Registration_Next'))
  await page.getByText("You're registered!").waitFor()
  await tap(page.getByTestId('EventRegistration_AddToCalendar_Next'))
  await page
    .getByText(/registered/i)
    .first()
    .waitFor()
  await host.getByText('Kenji Morita').first().waitFor()
})

/** E2e builds have no card form, so the user needs a saved card. */
const saveCard = (userId: string, behaviour: CardBehaviour = 'accepted') => {
  const {database} = app.world
  const customerId = createCustomer(database, userId)
  database.write({[`stripe/users/${userId}`]: {customerId, id: userId, testMode: true}})
  const {id: paymentMethodId} = createPaymentMethod(database, {
    behaviour,
    brand: 'visa',
    country: 'US',
    expiresMonth: 12,
    expiresYear: 2040,
    last4: '4242',
  })
  const saving = confirmIntent(database, createIntent(database, {customerId}), {paymentMethodId})
  authenticateIntent(database, saving, true)
}

test('before a card is chosen, the checkout shows what the guests cost', async () => {
  const page = await app.openPhone('/events/sample-runners/sample-race', {signedInAs: member})
  await tap(page.getByTestId('Event_RsvpButton'))
  await tap(page.getByTestId('Event_Rsvp_GoingByRegistrationType-1'))
  await tap(page.getByTestId('EventRegistration_Registration_Next'))
  await tap(page.getByTestId('Event_GuestAddButton'))
  await page.getByTestId('Event_GuestNameInput-1').fill('Ann Lee')
  await tap(page.getByTestId('EventRegistration_Guests_Next'))
  await page.getByTestId('Event_PaymentSummary_Price').getByText('$35').waitFor()
  await page.getByText('1 x Guests').waitFor()
  await page.getByText('$15', {exact: true}).waitFor()
})

test('a checkout that was left in a hidden browser tab reserves no places until the user returns', async () => {
  saveCard('sample-member')
  const page = await app.openPhone('/events/sample-runners/sample-race', {signedInAs: member})
  await page.clock.install()
  await tap(page.getByTestId('Event_RsvpButton'))
  await tap(page.getByTestId('Event_Rsvp_GoingByRegistrationType-1'))
  await tap(page.getByTestId('EventRegistration_Registration_Next'))
  await tap(page.getByTestId('EventRegistration_Guests_Next'))
  await page.getByTestId('Event_PriceTotal').waitFor()
  const setVisibility = (state: string) =>
    page.evaluate(value => {
      Object.defineProperty(document, 'visibilityState', {configurable: true, value})
      document.dispatchEvent(new Event('visibilitychange', {bubbles: true}))
    }, state)
  const reservation = 'eventReservations/sample-race/sample-member'

  await setVisibility('hidden')
  app.world.database.write({[reservation]: null})
  await page.clock.fastForward('10:00')
  await page.waitForTimeout(1500)
  assert.equal(read(reservation), null)
  await setVisibility('visible')
  await page.waitForTimeout(1500)
  assert.notEqual(read(reservation), null)
})

test("a user with a guest pays once, answers the host's question, and keeps the guest's name when going back", async () => {
  saveCard('sample-member')
  const page = await app.openPhone('/events/sample-runners/sample-race', {signedInAs: member})
  await tap(page.getByTestId('Event_RsvpButton'))
  await tap(page.getByTestId('Event_Rsvp_GoingByRegistrationType-1'))
  await tap(page.getByTestId('EventRegistration_Registration_Next'))
  await tap(page.getByTestId('Event_GuestAddButton'))
  await tap(page.getByTestId('EventRegistration_Guests_Next'))
  await page.getByText('Required', {exact: true}).waitFor()
  await page.getByTestId('Event_GuestNameInput-1').fill('Ann Lee')
  // The button ignores a second press within a second.
  await page.waitForTimeout(1000)
  await tap(page.getByTestId('EventRegistration_Guests_Next'))
  await page.getByTestId('Event_PriceTotal').waitFor()

  // The guest's name is kept when the user chooses another ticket.
  await tap(topControl(page, 'back-button'))
  await tap(topControl(page, 'back-button'))
  await tap(page.getByTestId('Event_Rsvp_Interested'))
  await tap(page.getByTestId('Event_Rsvp_GoingByRegistrationType-1'))
  await tap(page.getByTestId('EventRegistration_Registration_Next'))
  assert.equal(await page.getByTestId('Event_GuestNameInput-1').inputValue(), 'Ann Lee')
  await tap(page.getByTestId('EventRegistration_Guests_Next'))

  await page.getByTestId('Event_PriceTotal').getByText('$53.25').waitFor()
  await tap(page.getByTestId('Event_Purchase'))

  const answer = page.getByTestId('Event_RsvpMessageInput')
  await answer.waitFor()
  // Closing the checkout removes the focus from the field.
  await page.waitForTimeout(500)
  await answer.pressSequentially('Medium, please', {delay: 60})
  // The record of the payment has arrived in the meantime.
  assert.equal(await answer.inputValue(), 'Medium, please')
  await tap(page.getByTestId('Event_RsvpMessageSave'))
  await tap(page.getByTestId('EventRegistration_AddToCalendar_Next'))

  const {going, guests, message} =
    read<{going: string; guests: object; message: string}>(
      'eventAttendance/v2/sample-race/sample-member',
    ) ?? {}
  assert.deepEqual([going, message], ['yes', 'Medium, please'])
  assert.equal(Object.keys(guests ?? {}).length, 1)
  const payment = 'stripe/eventPayments/sample-runners/sample-race/sample-member'
  assert.equal(read(`${payment}/status`), 'scheduled')
})

test('a price that changes during checkout is shown and charged', async () => {
  saveCard('sample-member')
  const page = await app.openPhone('/events/sample-runners/sample-yoga', {signedInAs: member})
  await tap(page.getByTestId('Event_RsvpButton'))
  await tap(page.getByTestId('Event_Rsvp_GoingByRegistrationType-1'))
  await tap(page.getByTestId('EventRegistration_Registration_Next'))
  const total = page.getByTestId('Event_PriceTotal')
  await total.getByText('$12').waitFor()
  const price = 'events/v2/sample-yoga/registrationTypes/sample-mat/priceInCents'
  app.world.database.write({[price]: 2000})
  await total.getByText('$20').waitFor()
  await tap(page.getByTestId('Event_Purchase'))
  await page.getByTestId('EventRegistration_AddToCalendar_Next').waitFor()
  const payments = read<Record<string, {amountInCents: number}>>(
    'stripe/userPayments/sample-member',
  )
  assert.deepEqual(
    Object.values(payments ?? {}).map(({amountInCents}) => amountInCents),
    [2000],
  )
})

test("a saved card that always needs the bank's confirmation can be used for an event that is charged later", async () => {
  const {phoneNumber, userId} = samplePeople.supporter
  saveCard(userId, 'asksAlways')
  const page = await app.openPhone('/events/sample-runners/sample-race', {signedInAs: phoneNumber})
  await tap(page.getByTestId('Event_RsvpButton'))
  await tap(page.getByTestId('Event_Rsvp_GoingByRegistrationType-2'))
  await tap(page.getByTestId('EventRegistration_Registration_Next'))
  await tap(page.getByTestId('Event_Purchase'))
  const bank = page.context().waitForEvent('page')
  await tap(page.getByTestId('payment-authenticate'))
  await (await bank).getByText('Complete authentication').click()
  await page.getByTestId('Event_RsvpMessageInput').waitFor()
  assert.equal(read(`eventAttendance/v2/sample-race/${userId}/going`), 'yes')
})

test('a ticket that becomes free during checkout needs no card', async () => {
  const page = await app.openPhone('/events/sample-runners/sample-yoga', {signedInAs: leader})
  await tap(page.getByTestId('Event_RsvpButton'))
  await tap(page.getByTestId('Event_Rsvp_GoingByRegistrationType-1'))
  await tap(page.getByTestId('EventRegistration_Registration_Next'))
  await page.getByText('Next', {exact: true}).waitFor()
  const price = 'events/v2/sample-yoga/registrationTypes/sample-mat/priceInCents'
  app.world.database.write({[price]: 0})
  await tap(page.getByTestId('Event_Purchase'))
  await page.getByText("You're registered!").waitFor()
})

test('a registration fails immediately when offline and can be retried', async () => {
  const page = await app.openPhone('/events/sample-runners/sample-full', {signedInAs: member})
  await tap(page.getByTestId('Event_RsvpButton'))
  await tap(page.getByTestId('Event_Rsvp_Interested'))
  await page.context().setOffline(true)
  await tap(page.getByTestId('EventRegistration_Registration_Next'))
  await page.getByTestId('Event_Rsvp_Error').waitFor()
  await page.context().setOffline(false)
  // The button ignores a second press within a second.
  await page.waitForTimeout(1000)
  await tap(page.getByTestId('Event_RsvpButton'))
  await tap(page.getByTestId('EventRegistration_Registration_Next'))
  await page.getByTestId('EventRegistration_AddToCalendar_Next').waitFor()
})

test('a user who leaves during a slow registration is still registered', async () => {
  // Resets the membership created by an earlier test, which would open the welcome flow.
  const settingsPath = 'userSettings/sample-supporter/groupSettings/sample-runners'
  app.world.database.write({[settingsPath]: null})
  const page = await app.openPhone('/events/sample-runners/sample-weekly', {
    signedInAs: '+12025550104',
  })
  await tap(page.getByTestId('Event_RsvpButton'))
  await tap(page.getByTestId('Event_Rsvp_GoingByRegistrationType-1'))
  app.world.faults.set('events-updateOneRsvp', {code: '', delay: 15_000})
  await tap(page.getByTestId('EventRegistration_Registration_Next'))
  await tap(page.getByRole('dialog').getByRole('button', {name: 'close'}))
  await tap(page.getByRole('button', {exact: true, name: 'Leave'}))
  await page.getByTestId('EventRegistration_Registration_Next').waitFor({state: 'detached'})
  await page
    .getByText(/registered/i)
    .first()
    .waitFor()
  app.world.faults.clear()
})

test('a registered user sees a confirmation even if the response is lost', async () => {
  app.world.database.write({'eventAttendance/v2/sample-full/sample-member': null})
  const page = await app.openPhone('/events/sample-runners/sample-full', {signedInAs: member})
  await page.route('**/events-updateOneRsvp', async route => {
    await route.fetch()
    await route.abort()
  })
  await tap(page.getByTestId('Event_RsvpButton'))
  await tap(page.getByTestId('Event_Rsvp_Interested'))
  await tap(page.getByTestId('EventRegistration_Registration_Next'))
  await page.getByTestId('EventRegistration_AddToCalendar_Next').waitFor()
})

test('a newcomer who goes back to the waiver after signing it can continue', async () => {
  const page = await app.openPhone('/events/sample-exchange/sample-tokyo', {
    signedInAs: '+12025550103',
  })
  await tap(page.getByTestId('Event_RsvpButton'))
  await tap(page.getByTestId('EventRegistration_Registration_Next'))
  await page.getByTestId('PrivateInfo_Email').fill('noor@example.com')
  await tap(page.getByTestId('NewMember_PrivateInfo_Next'))
  await tap(page.getByTestId('consent-box'))
  const next = page.getByTestId('EventRegistration_Waiver_Next')
  await tap(next)
  await page.getByTestId('EventRegistration_Profile_Next').waitFor()
  await tap(topControl(page, 'back-button'))
  await tap(next)
  await page.getByTestId('EventRegistration_Profile_Next').waitFor()
})

test('a registration is changed and canceled', async () => {
  app.world.database.write({'eventAttendance/v2/sample-full/sample-member': null})
  const page = await app.openPhone('/events/sample-runners/sample-full', {signedInAs: member})
  const answer = () => read<{going?: string}>('eventAttendance/v2/sample-full/sample-member')?.going
  const next = page.getByTestId('EventRegistration_Registration_Next')
  const done = page.getByTestId('EventRegistration_AddToCalendar_Next')
  const update = page.getByText('Update', {exact: true})
  await tap(page.getByTestId('Event_RsvpButton'))
  await tap(page.getByTestId('Event_Rsvp_Interested'))
  await tap(next)
  await done.waitFor()
  assert.equal(answer(), 'maybe')
  // Nothing was paid, so the user can still go back.
  await tap(topControl(page, 'back-button'))
  await tap(next)
  await tap(done)
  await tap(update)
  await tap(page.getByTestId('EventAction_EditRegistration'))
  await tap(page.getByTestId('Event_Rsvp_GoingByRegistrationType-1'))
  await page.getByText('Join waitlist').waitFor()
  await tap(next)
  await tap(done)
  assert.equal(answer(), 'yes')
  await tap(update)
  await tap(page.getByTestId('EventAction_CancelRegistration'))
  await page.getByTestId('Event_RsvpButton').waitFor()
  assert.notEqual(answer(), 'yes')
})

test('when a host cancels a paid event, the attendee gets a refund and sees that it is canceled', async () => {
  saveEvent(app.world.database, 'paid-hike', {
    // The card is charged at registration.
    billingCutoffHours: -1,
    communityId: 'sample-runners',
    hostUserIds: {'sample-leader': true},
    name: 'Mountain Hike',
    registrationTypes: {seat: {name: 'Seat on the bus', priceInCents: 1500}},
    timestamp: Date.now() + 9 * DAY,
  })
  saveCard('sample-member')
  const path = '/events/sample-runners/paid-hike'
  const host = await app.openPhone(path, {signedInAs: leader})
  const page = await app.openPhone(path, {signedInAs: member})
  await tap(page.getByTestId('Event_RsvpButton'))
  await tap(page.getByTestId('Event_Rsvp_GoingByRegistrationType-1'))
  await tap(page.getByTestId('EventRegistration_Registration_Next'))
  await tap(page.getByTestId('Event_Purchase'))
  await tap(page.getByTestId('EventRegistration_AddToCalendar_Next'))

  await tap(host.getByTestId('Event_Menu'))
  await tap(host.getByTestId('Event_Menu_Cancel'))
  await tap(host.getByTestId('Event_Menu_CancelConfirm'))
  await page.getByTestId('Event_ScrollView').getByText('Canceled').waitFor()
  const payments = read<Record<string, {amountInCents: number; eventId: string}>>(
    'stripe/userPayments/sample-member',
  )
  const amounts = Object.values(payments ?? {})
    .filter(({eventId}) => eventId === 'paid-hike')
    .map(({amountInCents}) => amountInCents)
  assert.deepEqual(amounts.toSorted(), [-1500, 1500])
})

test('a host checks in an attendee', async () => {
  const host = await app.openPhone('/events/sample-runners/sample-now', {signedInAs: leader})
  await tap(host.getByTestId('Event_AttendanceButton'))
  await tap(host.getByRole('button', {name: 'Check in: Kenji Morita'}))
  await host.getByRole('button', {name: 'Checked in: Kenji Morita'}).waitFor()
  assert.equal(read('eventAttendance/v2/sample-now/sample-member/checkedIn'), true)
})
