import {Temporal} from 'temporal-polyfill'
import {GenderOptions, type MemberPrivateInfo} from '@/model/account/privateInfo/privateInfoRecords'
import {formatOrdinalDay} from '@/model/payments/dayTexts'
import type {
  PaidMembershipSettingsRecord,
  SubscriptionRecord,
} from '@/model/payments/membershipRecords'
import {StripeSubscriptionHelper} from '@/model/payments/membershipRules'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import type {PaymentRecord} from '@/model/payments/paymentRecords'
import {isJapanese} from '@/translations/isJapanese'
import {isWrittenWithoutSpaces} from '@/translations/textHelpers'
import {t} from '@/translations/translate'

export const formatTimestamp = (time?: number) =>
  time ? formatOrdinalDay(time) : t('memberInsights:notSet')

/** A day of the calendar, whatever the zone of the device. */
export const formatBirthday = (birthDate: string | undefined, language: string) => {
  if (!birthDate) return t('memberInsights:notSet')
  try {
    const {day, month, year} = Temporal.PlainDate.from(birthDate)
    return new Date(Date.UTC(year, month - 1, day)).toLocaleDateString(language, {
      day: 'numeric',
      month: 'short',
      timeZone: 'UTC',
      year: 'numeric',
    })
  } catch {
    return t('memberInsights:invalid')
  }
}

/** In English leaders read the stored word. */
export const describeGender = (gender = '') =>
  (isJapanese() && GenderOptions[gender]?.label) || gender || t('memberInsights:notSet')

/** An address in Japan, whoever reads it. */
export const formatJapaneseAddress = (info: MemberPrivateInfo) => {
  const {addressCity = '', addressLine1 = '', addressLine2, addressState = '', addressZip} = info
  if (!isWrittenWithoutSpaces(addressState || addressCity)) return null
  const place = `${addressState}${addressCity}${addressLine1}`
  return [addressZip && `〒${addressZip.replace('〒', '')}`, place, addressLine2]
    .filter(Boolean)
    .join('\n')
}

export const formatAddress = (info: MemberPrivateInfo) => {
  const japanese = formatJapaneseAddress(info)
  if (japanese) return japanese
  const join = (...parts: (string | undefined)[]) => parts.filter(Boolean).join(', ')
  const lines = [
    join(info.addressLine1, info.addressLine2),
    join(info.addressCity, info.addressState, info.addressZip),
  ]
  return lines.filter(Boolean).join('\n') || t('memberInsights:notSet')
}

export const formatEmergencyContact = ({
  emergencyContactName: name = '',
  emergencyContactPhoneNumber: phoneNumber = '',
  emergencyContactRelationship: relationship = '',
}: MemberPrivateInfo) => {
  if (!name && !phoneNumber) return t('memberInsights:notSet')
  const person = isJapanese() ? `${name}（${relationship}）` : `${name} (${relationship})`
  return `${person}\n${phoneNumber}`
}

/** What somebody has paid in each currency, less what they got back. */
export const formatRevenue = (
  payments: readonly PaymentRecord[],
  language: string,
  groupCurrency: string,
) => {
  const sums = new Map<string, number>()
  for (const {amountInCents = 0, currency = 'usd'} of payments) {
    sums.set(currency, (sums.get(currency) ?? 0) + amountInCents)
  }
  if (sums.size === 0) sums.set(groupCurrency, 0)
  return [...sums]
    .map(([currency, amount]) => CurrencyUtils.Format(amount, language, currency))
    .join(' | ')
}

/** The plan that an admin gave the member, or that they pay for now. */
export const describePlan = (
  settings: PaidMembershipSettingsRecord | null,
  assignedPlanId: string | undefined,
  subscription: SubscriptionRecord | undefined,
) => {
  if (!settings) return t('memberInsights:membershipNotConfigured')
  const isLive = StripeSubscriptionHelper.IsActiveStatus(subscription?.status ?? '')
  const planId = assignedPlanId || (isLive && subscription?.priceId)
  if (!planId) return t('memberInsights:noPlan')
  return settings.membershipPlans?.[planId]?.name ?? ''
}
