import {type DeviceContact, resolvePrimaryPhoneNumber} from '@/model/invites/contacts/deviceContact'
import {NormalizeForSearch} from '@/translations/textHelpers'
import type {RecommendedInvitee} from '../recommendations/inviteRecommendation'

export type ContactsSheetEntry = {
  fullName: string
  isRemoved?: boolean
  key: string
  phoneNumber?: string
  recommended: boolean
  searchName: string
  userId?: string
}

/** The translation key of a section's title. */
export type ContactsSheetHeader = 'invites:phoneContacts' | 'members:inviteRecommendations'

/** Recommended people who are also in the address book appear in both sections. */
export const toEntries = (
  recommended: readonly (RecommendedInvitee & {isRemoved?: boolean})[],
  contacts: readonly DeviceContact[],
): [recommended: ContactsSheetEntry[], contacts: ContactsSheetEntry[]] => [
  recommended.map(({contactBookName, isRemoved, phoneNumber, userId}) => ({
    fullName: contactBookName,
    isRemoved,
    key: `recommended-${userId || phoneNumber}`,
    phoneNumber,
    recommended: true,
    searchName: NormalizeForSearch(contactBookName),
    userId,
  })),
  contacts.map(contact => ({
    fullName: contact.name,
    key: `contact-${contact.id}`,
    phoneNumber: resolvePrimaryPhoneNumber(contact),
    recommended: false,
    searchName: contact.searchName,
  })),
]

export const filterItems = (
  [recommended, contacts]: ReturnType<typeof toEntries>,
  filter: string,
): (ContactsSheetEntry | ContactsSheetHeader)[] => {
  const searched = NormalizeForSearch(filter)
  const section = (header: ContactsSheetHeader, entries: readonly ContactsSheetEntry[]) => {
    const found = entries.filter(({searchName}) => searchName.includes(searched))
    return found.length > 0 ? [header, ...found] : []
  }
  return [
    ...section('members:inviteRecommendations', recommended),
    ...section('invites:phoneContacts', contacts),
  ]
}
