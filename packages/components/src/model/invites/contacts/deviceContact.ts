import {sortBySearchName} from '@/translations/nameOrder'
import {NormalizeForSearch} from '@/translations/textHelpers'

type DevicePhoneNumber = {label?: string; number: string}

/** A contact from the phone's address book, reduced to the fields that the app uses. */
export type DeviceContact = {
  id: string
  name: string
  phoneNumbers: DevicePhoneNumber[]
  /** The normalized name for searching. */
  searchName: string
}

export type AddressBookEntry = {
  firstName?: string | null
  id: string
  lastName?: string | null
  name?: string | null
  phoneNumbers?: readonly {label?: string | null; number?: string | null}[]
}

/**
 * Contacts with a name and a phone number, sorted by name. Excludes companies, which have neither a first nor
 * a last name.
 */
export const toDeviceContacts = (entries: readonly AddressBookEntry[]): DeviceContact[] =>
  sortBySearchName(
    entries.flatMap(({firstName, id, lastName, name, phoneNumbers = []}) => {
      const numbers = phoneNumbers.flatMap(({label, number}) =>
        number ? [{label: label ?? undefined, number}] : [],
      )
      const fullName = name || [firstName, lastName].filter(Boolean).join(' ')
      return (firstName || lastName) && numbers.length > 0
        ? [{id, name: fullName, phoneNumbers: numbers, searchName: NormalizeForSearch(fullName)}]
        : []
    }),
    ({searchName}) => searchName,
  )

/** The mobile number, or the first one. */
export const resolvePrimaryPhoneNumber = ({phoneNumbers}: DeviceContact) =>
  (phoneNumbers.find(({label}) => label === 'mobile') ?? phoneNumbers[0])?.number ?? ''
