import {sortBySearchName} from '@/translations/nameOrder'
import {NormalizeForSearch} from '@/translations/textHelpers'

type DevicePhoneNumber = {label?: string; number: string}

/** Somebody in the phone's address book: the app reads no more of them than this. */
export type DeviceContact = {
  id: string
  name: string
  phoneNumbers: DevicePhoneNumber[]
  /** The name as a search compares it. */
  searchName: string
}

export type AddressBookEntry = {
  firstName?: string | null
  id: string
  lastName?: string | null
  name?: string | null
  phoneNumbers?: readonly {label?: string | null; number?: string | null}[]
}

/** People who have a name and a number, by name; firms have neither a first nor a last one. */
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

/** The number that reaches a person best. */
export const resolvePrimaryPhoneNumber = ({phoneNumbers}: DeviceContact) =>
  (phoneNumbers.find(({label}) => label === 'mobile') ?? phoneNumbers[0])?.number ?? ''
