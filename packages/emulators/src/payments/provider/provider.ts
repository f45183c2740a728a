import type {Database} from '../../database/Database.ts'
import {newId} from '../../ids.ts'
import {cardRefusals} from './testCards.ts'
import type {CardBehaviour, CardRefusal} from './testCards.ts'

/**
 * The payment provider, as the platform's own servers see it. Its state stands in a closed part of the
 * tree, and whoever follows the writes there hears what the provider would report. No card number is
 * ever kept, only what the card does.
 */

export type PaymentMethod = {
  behaviour: CardBehaviour
  brand: string
  country: string
  customerId?: string
  expiresMonth: number
  expiresYear: number
  id: string
  /** It belonged to a customer who has given it up: nobody can use it again. */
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

/** A payment, or the saving of a card where there is no amount. */
export type Intent = {
  amount?: number
  /** The money is held until it is captured. */
  capturesLater?: boolean
  createdAt: number
  currency?: string
  customerId: string
  error?: {code: string; declineCode?: string}
  id: string
  paymentMethodId?: string
  /** what the platform wants the money for */
  purpose?: Record<string, unknown>
  secret: string
  status: IntentStatus
}

const root = 'paymentProvider'

export const createCustomer = (database: Database, userId: string) => {
  const customerId = `cus_${newId(14)}`
  database.write({[`${root}/customers/${customerId}`]: {userId}})
  return customerId
}

/** Lets a device see the cards of a customer for a while. */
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

/** Whether the card can be charged for a customer, or become theirs. */
const canBeUsedBy = (customerId: string, method: PaymentMethod | null): method is PaymentMethod =>
  method !== null && !method.isDetached && (method.customerId ?? customerId) === customerId

/** From now on the card belongs to the customer, and to nobody else. */
export function attachPaymentMethod(database: Database, id: string, customerId: string) {
  if (!canBeUsedBy(customerId, readPaymentMethod(database, id))) return
  database.write({[`${root}/methods/${id}/customerId`]: customerId})
}

export const detachPaymentMethod = (database: Database, id: string) =>
  database.write({
    [`${root}/methods/${id}/customerId`]: null,
    [`${root}/methods/${id}/isDetached`]: true,
  })

/** The customer no longer holds any card. */
export function detachPaymentMethods(database: Database, customerId: string) {
  const methods = database.read<Record<string, PaymentMethod>>(`${root}/methods`) ?? {}
  const own = Object.values(methods).filter(method => method.customerId === customerId)
  for (const {id} of own) detachPaymentMethod(database, id)
}

export const readIntent = (database: Database, id: string) =>
  database.read<Intent>(`${root}/intents/${id}`)

export const findIntents = (database: Database, isWanted: (intent: Intent) => boolean) =>
  Object.values(database.read<Record<string, Intent>>(`${root}/intents`) ?? {}).filter(isWanted)

/** The intents among changed paths. */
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

/** Charges or saves a card. Nobody is there to authenticate when `offSession` is set. */
export function confirmIntent(
  database: Database,
  intent: Intent,
  {offSession = false, paymentMethodId = ''}: {offSession?: boolean; paymentMethodId?: string},
): Intent {
  // A payment that is through, or given up, stays so.
  if (intent.status !== 'requires_payment_method' && intent.status !== 'requires_action') {
    return intent
  }
  const method = readPaymentMethod(database, paymentMethodId)
  // Also of a card that can't be charged it stays known that it was tried.
  const chosen = {...intent, paymentMethodId}
  if (!canBeUsedBy(intent.customerId, method)) {
    return declineIntent(database, chosen, {code: 'resource_missing'})
  }
  const isSetup = intent.amount === undefined
  const {behaviour, customerId} = method
  const declineCode = behaviour === 'failsLater' && !isSetup ? 'generic_decline' : behaviour
  if (isRefusal(declineCode)) {
    return declineIntent(database, chosen, {code: 'card_declined', declineCode})
  }
  const isKnown = behaviour === 'asksOnce' && customerId !== undefined
  if (!behaviour.startsWith('asks') || isKnown) return succeed(database, chosen)
  return offSession
    ? declineIntent(database, chosen, {
        code: 'authentication_required',
        declineCode: 'authentication_required',
      })
    : updateIntent(database, chosen, {status: 'requires_action'})
}

/** The answer to the bank's question. */
export function authenticateIntent(database: Database, intent: Intent, isConfirmed: boolean) {
  if (intent.status !== 'requires_action') return intent
  return isConfirmed
    ? succeed(database, intent)
    : declineIntent(database, intent, {code: 'payment_intent_authentication_failure'})
}

/** Takes held money, or less of it. */
export const captureIntent = (database: Database, intent: Intent, amount: number) =>
  intent.status === 'requires_capture'
    ? updateIntent(database, intent, {
        amount: Math.min(amount, intent.amount ?? 0),
        status: 'succeeded',
      })
    : intent

/** Asks for less than before. */
export const lowerIntent = (database: Database, intent: Intent, amount: number) =>
  updateIntent(database, intent, {amount, error: intent.error})

/** Gives back what was taken, once. */
export const refundIntent = (database: Database, intent: Intent) =>
  intent.status === 'succeeded' ? updateIntent(database, intent, {status: 'refunded'}) : intent

/** Nobody can pay it any more. */
export const cancelIntent = (database: Database, intent: Intent) =>
  ['canceled', 'refunded', 'succeeded'].includes(intent.status)
    ? intent
    : updateIntent(database, intent, {status: 'canceled'})

/** Nothing that a customer has begun can be paid any more. */
export function cancelIntents(database: Database, customerId: string) {
  const own = findIntents(database, intent => intent.customerId === customerId)
  for (const intent of own) cancelIntent(database, intent)
}
