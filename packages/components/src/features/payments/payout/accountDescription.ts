import {ResolveDefaultExternalAccount} from '@/model/payments/account/accountRules'
import type {ExternalAccountRecord, StripeAccountRecord} from '@/model/payments/paymentRecords'
import {t} from '@/translations/translate'

/** The masked number of a bank account or debit card. */
const describeNumber = (externalAccount: ExternalAccountRecord) =>
  externalAccount.type === 'card'
    ? t('payments:cardSummary', {
        last4: externalAccount.last4 || '????',
        month: externalAccount.expiresMonth || '??',
        year: externalAccount.expiresYear || '??',
      })
    : `⑆ ${externalAccount.routingNumber ?? ''} ⑆ •••• ${externalAccount.last4 ?? ''}`

/** Describes the default bank account or debit card; null if there is none. */
export const describeExternalAccount = (account: StripeAccountRecord, bankAccount: string) => {
  const externalAccount = ResolveDefaultExternalAccount(account)
  if (externalAccount?.type !== 'bank_account' && externalAccount?.type !== 'card') return null
  const isCard = externalAccount.type === 'card'
  return {
    isCard,
    name: isCard
      ? externalAccount.cardBrand || t('payments:debitCard')
      : externalAccount.bankName || bankAccount,
    number: describeNumber(externalAccount),
  }
}

type CapabilityWarning = 'attention' | 'pending'

/** Why the account can't take payments or pay out yet; null if it can. */
export const findCapabilityWarning = ({
  capabilities: {cardPayments = 'pending', transfers = 'pending'} = {},
}: StripeAccountRecord): CapabilityWarning | null => {
  if (cardPayments === 'inactive' || transfers === 'inactive') return 'attention'
  return cardPayments === 'active' && transfers === 'active' ? null : 'pending'
}
