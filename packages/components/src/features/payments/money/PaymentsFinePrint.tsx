import {useContext} from 'react'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useLinkedStripeAccount} from '@/model/payments/account/useLinkedStripeAccount'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {findCardFees} from '@/model/payments/money/payoutRules'
import {useTranslation} from '@/translations/useTranslation'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

const toPercent = (share: number) => Math.round(share * 10000) / 100

/** Explains the fees that are deducted from a group's payments. */
export function PaymentsFinePrint() {
  const {i18n, t} = useTranslation()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const {data: state} = useCommunityStateQuery({communityId})
  const {account} = useLinkedStripeAccount(communityId)
  if (!state || !communityProfile) return null

  const {countryCode = '', presentmentCurrency: currency = ''} = communityProfile
  const {failure, fixed, settlementCurrency, variable} = findCardFees({
    account,
    accountCountry: account?.country ?? '',
    currency,
    paymentMethodCountry: countryCode,
  })
  const hasFixedFee = fixed > 0 && !failure
  const values = {
    stripeFixedFee: CurrencyUtils.Format(fixed, i18n.language, settlementCurrency),
    stripeVariableFeePct: toPercent(variable),
    zorviPlatformFeePct: toPercent(state.payments?.platformFeeVariable ?? 0),
  }
  const isConverted = currency !== '' && currency !== settlementCurrency
  return (
    <>
      <ZorviTypography align="center" color={NewPalette.grey[500]} variant="caption-regular">
        {hasFixedFee
          ? t('payments:processingFeeWithFixedFeeMessage', values)
          : t('payments:processingFeeMessage', values)}
        {!hasFixedFee && isConverted
          ? t('payments:resolveFeeMessage', {currency: currency.toUpperCase()})
          : ''}
      </ZorviTypography>
      <Spacer />
    </>
  )
}
