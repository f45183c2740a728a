import type * as app from '../../../components/src/model/payments/membershipRecords.ts'
import type {StripeUserRecord} from '../../../components/src/model/payments/paymentRecords.ts'
import type {Database, Stored} from '../database/Database.ts'

export type Plan = Stored<app.MembershipPlanRecord> & {id: string}

export type GroupPaymentSettings = Stored<
  Omit<app.PaidMembershipSettingsRecord, 'membershipPlans'>
> & {
  membershipPlans?: Record<string, Plan>
}

export type Subscription = Required<Omit<app.SubscriptionRecord, OptionalField>> &
  Pick<app.SubscriptionRecord, OptionalField> & {
    status: 'active' | 'canceled' | 'incomplete' | 'past_due' | 'trialing' | 'unpaid'
  }
type OptionalField = 'cancelAtPeriodEnd' | 'initiationFees' | 'nextPeriodPriceId' | 'paused'

export type MembershipStatus = app.MembershipStatusRecord

const productStart = 'prod_'

/** Each group has one Stripe product; its plans are that product's prices. */
export const productOfGroup = (groupId: string) => productStart + groupId
export const groupOfProduct = (productId: string) => productId.slice(productStart.length)

export const readPaymentSettings = (database: Database, groupId: string) =>
  database.read<GroupPaymentSettings>(`stripe/subscriptions/groupSettings/${groupId}`) ?? {}

export const readCustomer = (database: Database, userId: string) =>
  database.read<Stored<StripeUserRecord>>(`stripe/users/${userId}`) ?? {}

export const readAssignedPlanId = (database: Database, groupId: string, userId: string) =>
  database.read<string>(`stripe/subscriptions/membershipPlanAssignments/${groupId}/${userId}`)

/** The plan of a leader's invitation. */
export const invitedPlanPath = (groupId: string, userId: string) =>
  `stripe/users/${userId}/invitedPlanIds/${groupId}`
