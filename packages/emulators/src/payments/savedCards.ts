import type {Database} from '../database/Database.ts'
import {payOverdue} from './membershipPayments.ts'
import {readCustomer} from './paymentRecords.ts'
import {
  attachPaymentMethod,
  detachPaymentMethod,
  findCustomerOwner,
  readPaymentMethod,
} from './provider/provider.ts'
import type {Intent} from './provider/provider.ts'

/** A card that was saved for its own sake takes the place of the one before. */
export function storeSavedCard(
  database: Database,
  {amount, customerId, paymentMethodId, ...intent}: Intent,
) {
  if (amount !== undefined || intent.purpose || intent.status !== 'succeeded') return
  const userId = findCustomerOwner(database, customerId)
  const method = paymentMethodId && readPaymentMethod(database, paymentMethodId)
  if (!userId || !method || method.isDetached) return
  const replaced = readCustomer(database, userId).paymentMethod?.id
  if (replaced === method.id) return
  // Others stay: events keep the cards that were left for them.
  if (replaced) detachPaymentMethod(database, replaced)
  attachPaymentMethod(database, method.id, customerId)
  const {brand, country, expiresMonth, expiresYear, id, last4} = method
  database.write({
    [`stripe/users/${userId}/paymentMethod`]: {
      card: {brand, country, expiresMonth, expiresYear, last4},
      id,
      type: 'card',
    },
  })
  payOverdue(database, userId, id)
}
