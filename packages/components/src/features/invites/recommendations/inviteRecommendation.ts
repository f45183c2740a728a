import {digitsOf} from '@/model/auth/phoneVerification/number/phoneNumbers'
import {type DeviceContact, resolvePrimaryPhoneNumber} from '@/model/invites/contacts/deviceContact'

/** As sent by the back end: a user of the app, or a phone number from the user's uploaded contacts. */
export type InviteRecommendation = {
  contactBookName?: string
  phoneNumberLast10?: string
  userId?: string
}

/** As shown in the app: contacts have the name and number that are stored on this phone. */
export type RecommendedInvitee = {contactBookName: string; phoneNumber?: string; userId?: string}

/** How the back end identifies recommended phone numbers. */
export const lastTenDigits = (phoneNumber: string) => digitsOf(phoneNumber).slice(-10)

/** With one number for each contact, because the back end recommends all numbers of a contact. */
const indexByNumber = (contacts: readonly DeviceContact[]) =>
  new Map(
    contacts.map(contact => {
      const phoneNumber = resolvePrimaryPhoneNumber(contact)
      return [lastTenDigits(phoneNumber), {contactBookName: contact.name, phoneNumber}]
    }),
  )

export const resolveRecommendations = (
  recommendations: readonly InviteRecommendation[],
  contacts: readonly DeviceContact[],
  limit = Infinity,
): RecommendedInvitee[] => {
  const contactsByNumber = indexByNumber(contacts)
  const invitees = recommendations.flatMap(
    ({contactBookName = '', phoneNumberLast10 = '', userId = ''}) => {
      if (userId) return {contactBookName, userId}
      return contactsByNumber.get(phoneNumberLast10) ?? []
    },
  )
  // Many contacts have the same number twice, with and without a country code.
  return [...new Set(invitees)].slice(0, limit)
}
