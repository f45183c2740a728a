import type {ExternalAccountRecord, StripeAccountRecord, StripeUserRecord} from '../paymentRecords'

/**
 * Whether a group can receive card payments.
 */
export enum StripeAccountStatus {
  DOES_NOT_EXIST = 0,
  PAYMENTS_DISABLED = 1,
  PAYMENTS_PENDING = 2,
  PAYMENTS_ENABLED = 3,
  ERROR = 4,
}

type Account = StripeAccountRecord | null | undefined

export const ResolveStripeAccountStatus = (account: Account) => {
  if (!account) return StripeAccountStatus.DOES_NOT_EXIST
  switch (account.capabilities?.cardPayments) {
    case 'active':
      return StripeAccountStatus.PAYMENTS_ENABLED
    case 'pending':
      return StripeAccountStatus.PAYMENTS_PENDING
    default:
      return StripeAccountStatus.PAYMENTS_DISABLED
  }
}

export const ResolveDefaultExternalAccount = (account: Account): ExternalAccountRecord | null =>
  Object.values(account?.externalAccounts ?? {}).find(one => one?.isDefault) ?? null

export type PaymentsDisabledReason = 'testModeMismatch'

/** Test cards can't pay live accounts, nor live cards test accounts. */
export const findPaymentsDisabledReason = (
  account: Account,
  customer: StripeUserRecord | null,
): PaymentsDisabledReason | null =>
  account && customer && !account.testMode !== !customer.testMode ? 'testModeMismatch' : null
