import {ResolveDefaultExternalAccount} from '@/model/payments/account/accountRules'
import type {ExternalAccountRecord, StripeAccountRecord} from '@/model/payments/paymentRecords'
import {t} from '@/translations/translate'

/** The number of a bank account or a debit card, as far as it may be shown. */
const describeNumber = (place: ExternalAccountRecord) =>
  place.type === 'card'
    ? t('payments:cardSummary', {
        last4: place.last4 || '????',
        month: place.expiresMonth || '??',
        year: place.expiresYear || '??',
      })
    : `⑆ ${place.routingNumber ?? ''} ⑆ •••• ${place.last4 ?? ''}`

/** Where the money goes; null while the provider names no place. */
export const describeExternalAccount = (account: StripeAccountRecord, bankAccount: string) => {
  const place = ResolveDefaultExternalAccount(account)
  if (place?.type !== 'bank_account' && place?.type !== 'card') return null
  const isCard = place.type === 'card'
  return {
    isCard,
    name: isCard ? place.cardBrand || t('payments:debitCard') : place.bankName || bankAccount,
    number: describeNumber(place),
  }
}

type CapabilityWarning = 'attention' | 'pending'

/** What keeps the account from taking payments or from paying out, if anything does. */
export const findCapabilityWarning = ({
  capabilities: {cardPayments = 'pending', transfers = 'pending'} = {},
}: StripeAccountRecord): CapabilityWarning | null => {
  if (cardPayments === 'inactive' || transfers === 'inactive') return 'attention'
  return cardPayments === 'active' && transfers === 'active' ? null : 'pending'
}
