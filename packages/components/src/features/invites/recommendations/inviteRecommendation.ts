import type {DeviceContact} from '@/model/invites/contacts/deviceContact'

/** As sent by the back end: a user of the app, or a phone number from the user's uploaded contacts. */
export type InviteRecommendation = {
  contactBookName?: string
  phoneNumberLast10?: string
  userId?: string
}

/** As shown in the app: contacts have the name and number that are stored on this phone. */
export type RecommendedInvitee = {contactBookName: string; phoneNumber?: string; userId?: string}

const digitsOf = (phoneNumber: string) => phoneNumber.replace(/\D/g, '')

const indexByNumber = (contacts: readonly DeviceContact[]) =>
  new Map(
    contacts.flatMap(({name, phoneNumbers}) =>
      phoneNumbers.map(({number}) => {
        const phoneNumber = digitsOf(number)
        return [phoneNumber.slice(-10), {contactBookName: name, phoneNumber}] as const
      }),
    ),
  )

export const resolveRecommendations = (
  recommendations: readonly InviteRecommendation[],
  contacts: readonly DeviceContact[],
  limit = Infinity,
): RecommendedInvitee[] => {
  const contactsByNumber = indexByNumber(contacts)
  return recommendations
    .flatMap(({contactBookName = '', phoneNumberLast10 = '', userId = ''}) => {
      if (userId) return {contactBookName, userId}
      return contactsByNumber.get(phoneNumberLast10) ?? []
    })
    .slice(0, limit)
}
