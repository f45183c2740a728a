import {StripeAccountStatus} from '@/model/payments/account/accountRules'
import type {ExternalAccountRecord, StripeAccountRecord} from '@/model/payments/paymentRecords'
import {Scrolling} from '@/ui/gallery/Scrolling'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {PureLinkedBankAccount} from './PureLinkedBankAccount'

const {DOES_NOT_EXIST, ERROR, PAYMENTS_DISABLED, PAYMENTS_ENABLED, PAYMENTS_PENDING} =
  StripeAccountStatus

const account = (
  capabilities?: StripeAccountRecord['capabilities'],
  payout?: ExternalAccountRecord,
): StripeAccountRecord => ({
  capabilities,
  ...(payout && {
    externalAccounts: {
      e1: {accountId: 'a1', currency: 'usd', id: 'e1', isDefault: true, last4: '1234', ...payout},
    },
  }),
  id: 'a1',
})

const bank: ExternalAccountRecord = {
  bankName: 'Harbour Savings Bank',
  routingNumber: '12121212121',
  type: 'bank_account',
}
const card: ExternalAccountRecord = {
  cardBrand: 'Visa',
  expiresMonth: 9,
  expiresYear: 2029,
  type: 'card',
}
const verified = account({cardPayments: 'active', transfers: 'active'}, bank)

const linked = (status: StripeAccountStatus, stripeAccount?: StripeAccountRecord) => () => (
  <PureLinkedBankAccount stripeAccount={stripeAccount} stripeAccountStatus={status} />
)

export const LinkedBankAccountStories: StoryGroup = {
  decorators: [Scrolling],
  stories: {
    noLinkedAccount: linked(DOES_NOT_EXIST),
    accountBeingSetup: linked(PAYMENTS_PENDING, account()),
    accountPendingVerification: linked(
      PAYMENTS_PENDING,
      account({cardPayments: 'pending', transfers: 'pending'}, bank),
    ),
    accountNeedsAttention: linked(
      PAYMENTS_DISABLED,
      account({cardPayments: 'active', transfers: 'inactive'}, card),
    ),
    accountVerified: linked(PAYMENTS_ENABLED, verified),
    accountError: linked(ERROR, verified),
  },
  title: 'Payments/LinkedBankAccount',
}
