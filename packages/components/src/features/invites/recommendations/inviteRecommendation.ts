import type {DeviceContact} from '@/model/invites/contacts/deviceContact'

/** As the back end tells it: somebody who is here already, or a number of the person's contacts. */
export type InviteRecommendation = {
  contactBookName?: string
  phoneNumberLast10?: string
  userId?: string
}

/** As the app shows it: phone contacts go by the name and number that they have on this phone. */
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
  const known = indexByNumber(contacts)
  return recommendations
    .flatMap(({contactBookName = '', phoneNumberLast10 = '', userId = ''}) => {
      if (userId) return {contactBookName, userId}
      return known.get(phoneNumberLast10) ?? []
    })
    .slice(0, limit)
}
