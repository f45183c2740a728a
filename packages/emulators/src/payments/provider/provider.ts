import type {Database} from '../../database/Database.ts'
import {newId} from '../../ids.ts'
import {cardRefusals} from './testCards.ts'
import type {CardBehaviour, CardRefusal} from './testCards.ts'

/**
 * A local fake of Stripe's server API. Its data is in a database area that clients can't access. Triggers on
 * that area do what webhooks do in production. Card numbers are never stored, only how the test card behaves.
 */

export type PaymentMethod = {
  behaviour: CardBehaviour
  brand: string
  country: string
  customerId?: string
  expiresMonth: number
  expiresYear: number
  id: string
  /** The customer removed the card. It can't be used again. */
  isDetached?: boolean
  last4: string
}

type IntentStatus =
  | 'canceled'
  | 'refunded'
  | 'requires_action'
  | 'requires_capture'
  | 'requires_payment_method'
  | 'succeeded'

/** A payment intent, or a setup intent if there is no amount. */
export type Intent = {
  amount?: number
  /** The amount is only authorized, and captured later. */
  capturesLater?: boolean
  createdAt: number
  currency?: string
  customerId: string
  error?: {code: string; declineCode?: string}
  id: string
  paymentMethodId?: string
  /** the back end's own data, like Stripe's metadata */
  purpose?: Record<string, unknown>
  /** Includes refunds made in Stripe's dashboard, and lost disputes. */
  refundedAmount?: number
  secret: string
  status: IntentStatus
}

const root = 'paymentProvider'

export const createCustomer = (database: Database, userId: string) => {
  const customerId = `cus_${newId(14)}`
  database.write({[`${root}/customers/${customerId}`]: {userId}})
  return customerId
}

/** Gives a device temporary access to the customer's cards. */
export const createEphemeralKey = () => `ek_test_${newId(24)}`

export const findCustomerOwner = (database: Database, customerId: string) =>
  database.read<string>(`${root}/customers/${customerId}/userId`)

export const readPaymentMethod = (database: Database, id: string) =>
  id === '' ? null : database.read<PaymentMethod>(`${root}/methods/${id}`)

export function createPaymentMethod(database: Database, details: Omit<PaymentMethod, 'id'>) {
  const method = {...details, id: `pm_${newId(20)}`}
  database.write({[`${root}/methods/${method.id}`]: method})
  return method
}

/** Whether a customer can pay with the card or attach it. */
const canBeUsedBy = (customerId: string, method: PaymentMethod | null): method is PaymentMethod =>
  method !== null && !method.isDetached && (method.customerId ?? customerId) === customerId

/** Attaches a card to a customer, unless it belongs to another one. */
export function attachPaymentMethod(database: Database, id: string, customerId: string) {
  if (!canBeUsedBy(customerId, readPaymentMethod(database, id))) return
  database.write({[`${root}/methods/${id}/customerId`]: customerId})
}

export const detachPaymentMethod = (database: Database, id: string) =>
  database.write({
    [`${root}/methods/${id}/customerId`]: null,
    [`${root}/methods/${id}/isDetached`]: true,
  })

/** Removes all cards of a customer. */
export function detachPaymentMethods(database: Database, customerId: string) {
  const methods = database.read<Record<string, PaymentMethod>>(`${root}/methods`) ?? {}
  const ofCustomer = Object.values(methods).filter(method => method.customerId === customerId)
  for (const {id} of ofCustomer) detachPaymentMethod(database, id)
}

export const readIntent = (database: Database, id: string) =>
  database.read<Intent>(`${root}/intents/${id}`)

export const findIntents = (database: Database, isWanted: (intent: Intent) => boolean) =>
  Object.values(database.read<Record<string, Intent>>(`${root}/intents`) ?? {}).filter(isWanted)

export const changedIntents = (database: Database, paths: readonly (readonly string[])[]) => {
  const ids = new Set(
    paths.flatMap(([area, list, id]) => (area === root && list === 'intents' && id) || []),
  )
  return [...ids].flatMap(id => readIntent(database, id) ?? [])
}

const updateIntent = (database: Database, intent: Intent, fields: Partial<Intent>): Intent => {
  const changed = {...intent, error: undefined, ...fields}
  database.write({[`${root}/intents/${intent.id}`]: changed})
  return changed
}

export function createIntent(
  database: Database,
  fields: Pick<
    Intent,
    'amount' | 'capturesLater' | 'currency' | 'customerId' | 'paymentMethodId' | 'purpose'
  >,
): Intent {
  const id = `${fields.amount === undefined ? 'seti' : 'pi'}_${newId(24)}`
  const intent: Intent = {
    ...fields,
    createdAt: Date.now(),
    id,
    secret: `${id}_secret_${newId(25)}`,
    status: 'requires_payment_method',
  }
  database.write({[`${root}/intents/${id}`]: intent})
  return intent
}

const succeed = (database: Database, intent: Intent) =>
  updateIntent(database, intent, {status: intent.capturesLater ? 'requires_capture' : 'succeeded'})

const declineIntent = (database: Database, intent: Intent, error: NonNullable<Intent['error']>) =>
  updateIntent(database, intent, {error, status: 'requires_payment_method'})

const isRefusal = (behaviour: CardBehaviour): behaviour is CardRefusal =>
  cardRefusals.some(refusal => refusal === behaviour)

/** Charges or saves a card. With `offSession`, the user isn't present to authenticate the payment. */
export function confirmIntent(
  database: Database,
  intent: Intent,
  {offSession = false, paymentMethodId = ''}: {offSession?: boolean; paymentMethodId?: string},
): Intent {
  // Succeeded and canceled intents don't change.
  if (intent.status !== 'requires_payment_method' && intent.status !== 'requires_action') {
    return intent
  }
  const method = readPaymentMethod(database, paymentMethodId)
  // Stores the card even if the attempt fails.
  const attempted = {...intent, paymentMethodId}
  if (!canBeUsedBy(intent.customerId, method)) {
    return declineIntent(database, attempted, {code: 'resource_missing'})
  }
  const isSetup = intent.amount === undefined
  const {behaviour, customerId} = method
  const declineCode = behaviour === 'failsLater' && !isSetup ? 'generic_decline' : behaviour
  if (isRefusal(declineCode)) {
    return declineIntent(database, attempted, {code: 'card_declined', declineCode})
  }
  const isAuthenticated = behaviour === 'asksOnce' && customerId !== undefined
  if (!behaviour.startsWith('asks') || isAuthenticated) return succeed(database, attempted)
  return offSession
    ? declineIntent(database, attempted, {
        code: 'authentication_required',
        declineCode: 'authentication_required',
      })
    : updateIntent(database, attempted, {status: 'requires_action'})
}

/** Applies the user's answer on the bank's authentication page. */
export function authenticateIntent(database: Database, intent: Intent, isConfirmed: boolean) {
  if (intent.status !== 'requires_action') return intent
  return isConfirmed
    ? succeed(database, intent)
    : declineIntent(database, intent, {code: 'payment_intent_authentication_failure'})
}

/** Captures an authorized amount, or a part of it. */
export const captureIntent = (database: Database, intent: Intent, amount: number) =>
  intent.status === 'requires_capture'
    ? updateIntent(database, intent, {
        amount: Math.min(amount, intent.amount ?? 0),
        status: 'succeeded',
      })
    : intent

/** Reduces the amount of an open intent. */
export const lowerIntent = (database: Database, intent: Intent, amount: number) =>
  updateIntent(database, intent, {amount, error: intent.error})

/** Refunds a part of a succeeded payment, or all that is left of it. */
export function refundIntent(database: Database, intent: Intent, part = Infinity) {
  const {amount = 0, refundedAmount = 0, status} = intent
  if (status !== 'succeeded') return intent
  const sum = Math.min(amount, refundedAmount + part)
  return updateIntent(database, intent, {
    refundedAmount: sum,
    status: sum === amount ? 'refunded' : status,
  })
}

export const cancelIntent = (database: Database, intent: Intent) =>
  ['canceled', 'refunded', 'succeeded'].includes(intent.status)
    ? intent
    : updateIntent(database, intent, {status: 'canceled'})

/** Cancels all open intents of a customer. */
export function cancelIntents(database: Database, customerId: string) {
  const ofCustomer = findIntents(database, intent => intent.customerId === customerId)
  for (const intent of ofCustomer) cancelIntent(database, intent)
}
