import type {ExternalAccountRecord, StripeAccountRecord} from '@/model/payments/paymentRecords'

/** Cards on the group's admin screen. */
export enum GroupAdminMetricCard {
  PAID_MEMBERS = 0,
  PAYMENTS = 1,
}

/** Selects the cards for which a group can have data. Without a Stripe account, it has none. */
export const findMetricCards = ({
  account,
  externalAccount,
  hasPayments,
  hasPlans,
}: {
  account: StripeAccountRecord | null
  externalAccount: ExternalAccountRecord | null
  hasPayments: boolean
  hasPlans: boolean
}): GroupAdminMetricCard[] => {
  if (!account) return []
  if (externalAccount || hasPlans) {
    return [GroupAdminMetricCard.PAID_MEMBERS, GroupAdminMetricCard.PAYMENTS]
  }
  return hasPayments ? [GroupAdminMetricCard.PAYMENTS] : []
}
