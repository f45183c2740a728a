import type {CommunityState} from '@/model/groups/useCommunityStateQuery'
import type {StripeAccountRecord} from '../paymentRecords'
import {CurrencyUtils} from './CurrencyUtils'

/** The card processor's usual fees, for accounts whose fees are unknown. */
const defaultFees = {fixed: 30, variable: 0.029}

type CardFees = {
  /** Set if the account's fees are unknown, and the default fees are used. */
  failure?: string
  fixed: number
  settlementCurrency: string
  variable: number
}

/** The card processor's fees for charges of a group. */
export const findCardFees = ({
  account,
  accountCountry,
  currency,
  paymentMethodCountry,
}: {
  account: StripeAccountRecord | null
  accountCountry: string
  currency: string
  paymentMethodCountry: string
}): CardFees => {
  const settlementCurrency = CurrencyUtils.ResolveSettlementCurrencyForAccount(account, currency)
  try {
    const variable = CurrencyUtils.StripeVariableFee({
      accountCountry,
      paymentMethodCountry,
      // A group that hasn't chosen a currency yet pays no conversion fee.
      presentmentCurrency: currency || settlementCurrency,
      settlementCurrency,
    })
    const fixed = CurrencyUtils.StripeFixedFee(accountCountry, settlementCurrency)
    return {fixed, settlementCurrency, variable}
  } catch (error) {
    return {...defaultFees, failure: String(error), settlementCurrency}
  }
}

/**
 * In the smallest unit. `gross`: what the payer pays if fees are added to the price. `net`: what
 * the group receives if it pays the fees.
 */
export const splitPrice = (
  amount: number,
  {platformFeeFixed = 0, platformFeeVariable = 0}: NonNullable<CommunityState['payments']>,
  cardFees: {fixed: number; variable: number},
) => {
  const platformFee = amount * platformFeeVariable + platformFeeFixed
  const cardFee = amount * cardFees.variable + cardFees.fixed
  return {gross: amount + platformFee + cardFee, net: amount - platformFee - cardFee}
}

/** Whether a price is too low or too high to charge; 0 is always allowed. */
export const isOutOfLimits = (amount: number, currency: string) =>
  amount > 0 &&
  (amount < CurrencyUtils.MinimumChargeInCents(currency) ||
    amount > CurrencyUtils.MaxChargeInCents(currency))
