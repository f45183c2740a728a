import type {Database} from '../database/Database.ts'

export type Plan = {
  active?: boolean
  badgeId?: string
  description?: string
  firstIntervalAdjustment?: {amountInCents?: number}
  id: string
  name?: string
  price?: {
    amountInCents?: number
    currency?: string
    id?: string
    interval?: string
    intervalCount?: number
  }
  primary?: boolean
  requiresApproval?: boolean
  roleIds?: Record<string, boolean>
  userVisible?: boolean
}

export type GroupPaymentSettings = {
  active?: boolean
  freeTrialNumDays?: number
  leaderMessage?: {authorId?: string; body?: string}
  membershipPlans?: Record<string, Plan>
  membershipType?: string
  status?: string
}

export type Subscription = {
  cancelAtPeriodEnd?: boolean
  currentPeriodEndTimestamp: number
  currentPeriodStartTimestamp: number
  id: string
  nextPeriodPriceId?: string
  paused?: boolean
  priceId: string
  productId: string
  source: string
  status: 'active' | 'canceled' | 'incomplete' | 'past_due' | 'trialing' | 'unpaid'
}

export type MembershipStatus = {
  currentPeriodEndTimestamp?: number
  currentPeriodStartTimestamp?: number
  priceId?: string
  status?: string
  timestampLastUpdate?: number
}

type Customer = {
  customerId?: string
  freeTrialOverrides?: Record<string, {freeTrialEnd?: number; freeTrialNumDays?: number}>
  paymentMethod?: {id: string}
}

const productStart = 'prod_'

/** A group sells one product; its plans are the prices of it. */
export const productOfGroup = (groupId: string) => productStart + groupId
export const groupOfProduct = (productId: string) => productId.slice(productStart.length)

export const readPaymentSettings = (database: Database, groupId: string) =>
  database.read<GroupPaymentSettings>(`stripe/subscriptions/groupSettings/${groupId}`) ?? {}

export const readCustomer = (database: Database, userId: string) =>
  database.read<Customer>(`stripe/users/${userId}`) ?? {}

export const readAssignedPlanId = (database: Database, groupId: string, userId: string) =>
  database.read<string>(`stripe/subscriptions/membershipPlanAssignments/${groupId}/${userId}`)
