import {Platform} from 'react-native'
import {assign, setup} from 'xstate'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {FirebaseFunctions} from '@/model/data/calls/FirebaseFunctions'
import {
  ResolveStripeAccountStatus,
  StripeAccountStatus,
} from '@/model/payments/account/accountRules'
import type {StripeAccountRecord} from '@/model/payments/paymentRecords'
import {StripeFirebase} from '@/model/payments/StripeFirebase'

type PayoutContext = {
  account?: StripeAccountRecord
  accountId: string
  accountStatus: StripeAccountStatus
  buildVariant: string
  /** Stripe's page for linking an account */
  oauthUrl?: string
}

/** Prefills Stripe's page for linking an account. */
type PayoutOwner = {
  communityId: string
  communityName: string
  userEmail: string
  userFirstName: string
  userLastName: string
}

type PayoutEvent =
  | (PayoutOwner & {type: 'ACCOUNT_NOT_FOUND'})
  | {account: StripeAccountRecord; type: 'ACCOUNT_UPDATED'}
  | {type: 'SYNC_ACCOUNT'}

const makeOauthUrl = (buildVariant: string, owner: PayoutOwner) =>
  StripeFirebase.GenerateOAuthUrl({
    ...owner,
    build: buildVariant,
    platform: Platform.OS,
    stripeConnectAccountId: GetZorviConfig(buildVariant).STRIPE_CONNECT_ACCOUNT_ID,
  })

/** Tracks a group's payout account. `initializing` lasts until it is known whether there is one. */
export const CommunityPaymentSettingsMachine = setup({
  actions: {
    accountLinkedEntered: assign(({event}) =>
      event.type === 'ACCOUNT_UPDATED'
        ? {
            account: event.account,
            accountId: event.account.id ?? '',
            accountStatus: ResolveStripeAccountStatus(event.account),
          }
        : {},
    ),
    accountNotLinkedEntered: assign(({context, event}) => ({
      accountId: '',
      accountStatus: StripeAccountStatus.DOES_NOT_EXIST,
      oauthUrl:
        event.type === 'ACCOUNT_NOT_FOUND' && event.communityId
          ? makeOauthUrl(context.buildVariant, event)
          : undefined,
    })),
    /** Not awaited: changes arrive through the listener on the account's record. */
    syncStripeAccount: ({context: {accountId, buildVariant}}) => {
      if (!accountId) return
      FirebaseFunctions()
        .httpsCallable('stripe-syncAccount')({accountId, build: buildVariant})
        .catch(() => undefined)
    },
  },
  types: {
    context: {} as PayoutContext,
    events: {} as PayoutEvent,
    input: {} as Pick<PayoutContext, 'accountId' | 'buildVariant'>,
  },
}).createMachine({
  context: ({input}) => ({...input, accountStatus: StripeAccountStatus.DOES_NOT_EXIST}),
  id: 'communityPaymentSettings',
  initial: 'initializing',
  on: {ACCOUNT_NOT_FOUND: '.accountNotLinked', ACCOUNT_UPDATED: '.accountLinked'},
  states: {
    accountLinked: {
      entry: 'accountLinkedEntered',
      on: {SYNC_ACCOUNT: {actions: 'syncStripeAccount'}},
    },
    accountNotLinked: {entry: 'accountNotLinkedEntered'},
    initializing: {entry: 'syncStripeAccount'},
  },
})
