import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useTranslation} from '@/translations/useTranslation'
import {useLinkedStripeAccount} from '../account/useLinkedStripeAccount'
import {CurrencyUtils} from './CurrencyUtils'
import {findCardFees, splitPrice} from './payoutRules'
import {SupportedPresentmentCurrencies} from './SupportedPresentmentCurrencies'
import {useGroupCurrency} from './useGroupCurrency'

/** What the price is for. */
export type PriceContext = 'attendee' | 'event' | 'membership'

export type PricePayout = {
  /** what the payer pays if fees are added to the price */
  grossPrice: string
  /** what the group receives if it pays the fees */
  netPrice: string
}

type PriceToSplit = {
  /** by default the active group */
  communityId?: string
  context: PriceContext
  /** by default the group's */
  currency?: string
  /** in the currency's basic unit */
  value: number | undefined
}

export const usePricePayout = ({
  communityId,
  context,
  currency: ownCurrency,
  value = 0,
}: PriceToSplit): PricePayout => {
  const {i18n} = useTranslation()
  const logger = useLoggingService()
  const activeId = useSelector(selectActiveCommunityId)
  const groupId = communityId ?? activeId
  const {data: state} = useCommunityStateQuery({communityId: groupId})
  const {account} = useLinkedStripeAccount(groupId)
  const groupCurrency = useGroupCurrency(groupId)
  const currency = ownCurrency || groupCurrency || ''
  const accountCountry = account?.country ?? ''
  const {defaultCountry = ''} = SupportedPresentmentCurrencies[currency] ?? {}
  const cardFees = findCardFees({
    account,
    accountCountry: accountCountry || defaultCountry,
    currency,
    paymentMethodCountry: defaultCountry,
  })
  const {settlementCurrency} = cardFees
  const failure = value ? cardFees.failure : undefined
  // Logged once per account, not on each render.
  useEffect(() => {
    if (!failure) return
    logger.logError(new Error(failure), `failed to get ${context} price fees`, {
      accountCountry,
      presentmentCurrency: currency,
      settlementCurrency,
    })
  }, [accountCountry, context, currency, failure, logger, settlementCurrency])

  const format = (amount: number) => CurrencyUtils.Format(amount, i18n.language, currency)
  if (!value) return {grossPrice: format(0), netPrice: format(0)}
  const amount = CurrencyUtils.ConvertToSmallestUnit(value, currency)
  const {gross, net} = splitPrice(amount, state?.payments ?? {}, cardFees)
  return {grossPrice: format(gross), netPrice: format(net)}
}
