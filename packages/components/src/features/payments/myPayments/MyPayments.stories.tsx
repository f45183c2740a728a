import type {PaymentRecord} from '@/model/payments/paymentRecords'
import {StripeUserUpdated} from '@/model/payments/stripeActions'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {IncompletePaymentContextProvider} from './IncompletePaymentContext'
import {PureMyPayments} from './MyPayments'

const communityName = 'North Side Walkers'
const longGroupName = 'Association for Unhurried Walks Along the Northern Line'.slice(0, 54)
const longEventName = 'A walk to the lighthouse with a picnic on the pier'
const january = 1609518954000

const record = (id: string, fields: PaymentRecord): [string, PaymentRecord] => [id, {id, ...fields}]

const payments = Object.fromEntries([
  record('p1', {
    amountInCents: 1200,
    communityName,
    eventName: 'Spring walk',
    timestampPayment: 1616776554000,
  }),
  record('p2', {
    amountInCents: 2345,
    communityId: 'c1',
    communityName,
    timestampPayment: 1614616554000,
  }),
  record('p3', {
    amountInCents: 345,
    communityId: 'c1',
    communityName,
    timestampPayment: january,
  }),
  record('p4', {
    amountInCents: 345,
    communityId: 'c1',
    communityName: longGroupName,
    timestampPayment: january,
  }),
  record('p5', {
    amountInCents: 345,
    communityId: 'c1',
    communityName: 'No timestamp',
    timestampPayment: 0,
  }),
  record('p6', {amountInCents: 345, communityId: 'c1', timestampPayment: 0}),
  record('p7', {
    amountInCents: 345,
    communityId: 'c1',
    communityName: longGroupName,
    eventId: 'e1',
    eventName: longEventName,
    timestampPayment: january,
  }),
])

export const MyPaymentsStories: StoryGroup = {
  decorators: [IncompletePaymentContextProvider],
  // A user without a card.
  initialActions: [StripeUserUpdated({})],
  stories: {
    'incomplete payments': () => (
      <PureMyPayments incompletePayments={payments} paymentHistory={{}} />
    ),
    'payment history': () => <PureMyPayments incompletePayments={{}} paymentHistory={payments} />,
  },
  title: 'MyAccount/Payments',
}
