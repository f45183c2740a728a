import type {CommunityState} from '@/model/groups/useCommunityStateQuery'
import type {StripeAccountRecord} from '../paymentRecords'
import {CurrencyUtils} from './CurrencyUtils'

/** What the card processor usually takes, for accounts whose fees are not known. */
const usualFees = {fixed: 30, variable: 0.029}

type CardFees = {
  /** The fees of the account are not known: these are a guess. */
  failure?: string
  fixed: number
  settlementCurrency: string
  variable: number
}

/** What the card processor takes of each charge of a group. */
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
      // Nothing is converted for a group that has yet to choose.
      presentmentCurrency: currency || settlementCurrency,
      settlementCurrency,
    })
    const fixed = CurrencyUtils.StripeFixedFee(accountCountry, settlementCurrency)
    return {fixed, settlementCurrency, variable}
  } catch (error) {
    return {...usualFees, failure: String(error), settlementCurrency}
  }
}

/** In the smallest unit: what a payer pays who bears the fees, and what the group keeps if it does. */
export const splitPrice = (
  amount: number,
  {platformFeeFixed = 0, platformFeeVariable = 0}: NonNullable<CommunityState['payments']>,
  cardFees: {fixed: number; variable: number},
) => {
  const platformFee = amount * platformFeeVariable + platformFeeFixed
  const cardFee = amount * cardFees.variable + cardFees.fixed
  return {gross: amount + platformFee + cardFee, net: amount - platformFee - cardFee}
}

/** Whether a price can't be charged in the currency; nothing at all always can. */
export const isOutOfLimits = (amount: number, currency: string) =>
  amount > 0 &&
  (amount < CurrencyUtils.MinimumChargeInCents(currency) ||
    amount > CurrencyUtils.MaxChargeInCents(currency))
