import type {World} from '../World.ts'
import {payOverdue} from './membershipPayments.ts'
import {readCustomer} from './paymentRecords.ts'
import {
  attachPaymentMethod,
  detachPaymentMethod,
  findCustomerOwner,
  readPaymentMethod,
} from './provider/provider.ts'
import type {Intent} from './provider/provider.ts'

/**
 * Makes a newly saved card the user's default card, in place of the former one. So does a membership's payment
 * with another card: renewals would otherwise fail again with the card that was declined.
 */
export function storeSavedCard(
  world: World,
  {amount, customerId, paymentMethodId, purpose, status}: Intent,
) {
  const {database} = world
  const isSaved = amount === undefined && !purpose
  if (status !== 'succeeded' || !(isSaved || purpose?.type === 'groupMembership')) return
  const userId = findCustomerOwner(database, customerId)
  const method = paymentMethodId && readPaymentMethod(database, paymentMethodId)
  if (!userId || !method || method.isDetached) return
  const formerCardId = readCustomer(database, userId).paymentMethod?.id
  if (formerCardId === method.id) return
  // Detaches only the former default card: cards saved for events stay attached.
  if (formerCardId) detachPaymentMethod(database, formerCardId)
  attachPaymentMethod(database, method.id, customerId)
  const {brand, country, expiresMonth, expiresYear, id, last4} = method
  database.write({
    [`stripe/users/${userId}/paymentMethod`]: {
      card: {brand, country, expiresMonth, expiresYear, last4},
      id,
      type: 'card',
    },
  })
  // With a payment, the user has agreed to that one only.
  if (isSaved) payOverdue(world, userId, id)
}
