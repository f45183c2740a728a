import type {PaymentRecord} from '@/model/payments/paymentRecords'

/** Revenue in the currency's smallest unit, less refunds. Excludes payments exactly at `start` or `end`. */
export const SumRevenueInPeriod = (
  currency: string,
  payments: readonly PaymentRecord[],
  start: number,
  end: number,
) =>
  payments.reduce((sum, payment) => {
    const {amountInCents = 0, currency: paidIn = 'usd', timestampPayment: time = 0} = payment
    return paidIn === currency && time > start && time < end ? sum + amountInCents : sum
  }, 0)
