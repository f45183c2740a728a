import type {ExternalAccountRecord, StripeAccountRecord} from '@/model/payments/paymentRecords'

/** The figures that leaders see first. Each name also stands under its number. */
export enum GroupAdminMetricCard {
  PAID_MEMBERS = 0,
  PAYMENTS = 1,
}

/** Which figures say something of a group; without an account it was never paid. */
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
