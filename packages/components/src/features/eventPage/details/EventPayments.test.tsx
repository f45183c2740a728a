import {configureStore} from '@reduxjs/toolkit'
import {fireEvent, render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {DAY} from '@/model/time/durations'
import {EventPayments} from './EventPayments'

jest.mock('@/features/payments/PaymentsList', () => ({PaymentsList: () => null}))
jest.mock('@/model/events/openEvent/useEventViewer', () => ({
  useEventViewer: () => ({isEventAdmin: true}),
}))
jest.mock('@/model/groups/profile/useCommunityProfile', () => ({useCommunityProfile: () => null}))

const paid = {a: {amountInCents: 2500, eventId: 'e1'}, b: {amountInCents: 900, eventId: 'e2'}}
const inEuros = {...paid, c: {amountInCents: 1000, currency: 'eur', eventId: 'e1'}}

it.each([
  ['a coming event', 5, {}, true, [/^Payments will be collected/]],
  ['a past event', -5, paid, true, [/^Total collected \$25/]],
  [
    'an event whose tickets have two currencies',
    -5,
    inEuros,
    true,
    [/^Total collected \$25 \| €10/],
  ],
  ['an event that moved after its payments', 5, paid, true, [/^Total/, /^Payments will/]],
  ['a host whose device has old payments from leading the group', -5, paid, false, [/\$50/]],
])('shows what was and will be collected for %s', async (_, days, payments, isLead, texts) => {
  const attendee = {priceInCents: 2500, status: 'paid'}
  const state = {
    auth: {activeUserId: 'me'},
    communities: {FIELD_COMMUNITY_MEMBERS: {g1: {me: {isLead}}}},
    stripe: {eventPayments: {e1: {u1: attendee, u2: attendee}}, groupPayments: {g1: payments}},
    ui: {},
  }
  const event = {
    communityId: 'g1',
    eventId: 'e1',
    priceInCents: 2500,
    timestamp: Date.now() + days * DAY,
  }
  await render(
    <Provider store={configureStore({reducer: () => state})}>
      <EventPayments event={event} />
    </Provider>,
  )
  await fireEvent.press(screen.getByText('Payments Collected'))
  const shown = screen.getAllByText(/ collected /).map(({children}) => String(children[0]))
  expect(shown).toEqual(texts.map(text => expect.stringMatching(text)))
})
