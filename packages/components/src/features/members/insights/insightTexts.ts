import {Temporal} from 'temporal-polyfill'
import {GenderOptions, type MemberPrivateInfo} from '@/model/account/privateInfo/privateInfoRecords'
import {formatOrdinalDay} from '@/model/payments/dayTexts'
import type {
  PaidMembershipSettingsRecord,
  SubscriptionRecord,
} from '@/model/payments/membershipRecords'
import {StripeSubscriptionHelper} from '@/model/payments/membershipRules'
import {isJapanese} from '@/translations/isJapanese'
import {isWrittenWithoutSpaces} from '@/translations/textHelpers'
import {t} from '@/translations/translate'

export const formatTimestamp = (time?: number) =>
  time ? formatOrdinalDay(time) : t('memberInsights:notSet')

/** Formats in UTC: in the device's time zone the day could shift. */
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

/** English shows the stored value itself. */
export const describeGender = (gender = '') =>
  (isJapanese() && GenderOptions[gender]?.label) || gender || t('memberInsights:notSet')

/** Formats an address written in Japanese in the Japanese order, in every app language; null for others. */
export const formatJapaneseAddress = (info: MemberPrivateInfo) => {
  const {addressCity = '', addressLine1 = '', addressLine2, addressState = '', addressZip} = info
  if (!isWrittenWithoutSpaces(addressState || addressCity)) return null
  const place = `${addressState}${addressCity}${addressLine1}`
  return [addressZip && `〒${addressZip.replace('〒', '')}`, place, addressLine2]
    .filter(Boolean)
    .join('\n')
}

export const formatAddress = (info: MemberPrivateInfo) => {
  const japaneseAddress = formatJapaneseAddress(info)
  if (japaneseAddress) return japaneseAddress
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

/** The plan assigned by an admin, or else that of the active subscription. */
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
