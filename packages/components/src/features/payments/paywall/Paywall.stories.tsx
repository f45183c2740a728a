import {type ComponentProps, useState} from 'react'
import {COMMUNITY_ID_FULL, TESTDATA_COMMUNITY_PROFILES} from '@/features/gallery/TestData'
import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'
import {type PaywallState, PaywallUiState} from '@/model/payments/PaywallUiState'
import {StripeUserUpdated} from '@/model/payments/stripeActions'
import {DAY} from '@/model/time/durations'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {StripePaymentContextProvider} from '../card/StripePaymentContext'
import {PaywallContextProvider} from './PaywallContext'
import {PurePaywall} from './PurePaywall'

const ignore = () => undefined

const onePlan: MembershipPlanRecord[] = [
  {id: 'regular', name: 'Regular', price: {amountInCents: 9999, currency: 'usd', interval: 'year'}},
]

const plan = (
  id: string,
  name: string,
  price: MembershipPlanRecord['price'],
  further?: MembershipPlanRecord,
): MembershipPlanRecord => ({
  active: true,
  description: 'Walk with us as often as you like.',
  id,
  name,
  price: {currency: 'usd', ...price},
  userVisible: true,
  ...further,
})

const fivePlans = [
  plan(
    'monthly',
    'Monthly',
    {amountInCents: 2000, interval: 'month'},
    {firstIntervalAdjustment: {amountInCents: 10_000}, primary: true},
  ),
  plan('monthly2', 'Monthly', {amountInCents: 1000, interval: 'month'}),
  plan('annual', 'Annual', {amountInCents: 20_000, interval: 'year'}),
  plan('free', 'Free', {amountInCents: 0}),
  plan(
    'exemption',
    'Students and trainees',
    {amountInCents: 100, interval: 'month'},
    {requiresApproval: true},
  ),
]

const paymentMethod = {
  card: {brand: 'visa', expiresMonth: 7, expiresYear: 1983, last4: '1234'},
  id: 'pm1',
  type: 'card',
}

type PaywallProps = ComponentProps<typeof PurePaywall>

function Paywall({state, ...props}: Partial<PaywallProps> & {state?: Partial<PaywallState>}) {
  return (
    <PaywallContextProvider initialState={state}>
      <StripePaymentContextProvider>
        <PurePaywall
          activeMembershipTier={null}
          communityProfile={TESTDATA_COMMUNITY_PROFILES[COMMUNITY_ID_FULL] ?? null}
          initialSubscription={null}
          membershipTiers={onePlan}
          onBack={ignore}
          onCreateSubscription={ignore}
          onRequestPlan={ignore}
          onUpdateSubscription={ignore}
          paymentMethod={null}
          {...props}
        />
      </StripePaymentContextProvider>
    </PaywallContextProvider>
  )
}

function NotYetLaunched() {
  const [tomorrow] = useState(() => Date.now() + DAY)
  return <Paywall billingStartTimestampOverride={tomorrow} />
}

/** Card errors show next to the card, on the sheet's second page. */
const failed = (uiState: PaywallUiState) => () => (
  <Paywall paymentMethod={paymentMethod} state={{columnIndex: 1, uiState}} />
)

export const PaywallStories: StoryGroup = {
  initialActions: [StripeUserUpdated({paymentMethod})],
  stories: {
    'single plan': () => <Paywall />,
    'multiple plans': () => <Paywall membershipTiers={fivePlans} />,
    'changing between membership tiers': () => (
      <Paywall
        activeMembershipTier={plan('old', 'Founding member', {amountInCents: 1, interval: 'year'})}
        initialSubscription={{id: 's1', priceId: 'old'}}
        membershipTiers={fivePlans}
        paymentMethod={paymentMethod}
      />
    ),
    'paid membership not yet launched': NotYetLaunched,
    'membership success': () => <Paywall state={{uiState: PaywallUiState.MEMBERSHIP_SUCCESS}} />,
    'payment method error': failed(PaywallUiState.ERROR_PAYMENT_METHOD),
    'product provisioned already': failed(PaywallUiState.ERROR_PRODUCT_ALREADY_PROVISIONED),
  },
  title: 'Payments/Paywall',
}
