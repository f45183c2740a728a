import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'
import {t} from '@/translations/translate'
import {type AddressBookEntry, type DeviceContact, toDeviceContacts} from './deviceContact'

/** "refused" is for good: the system asks no more, and only its settings can change that. */
type AddressBookAccess = 'askable' | 'granted' | 'refused'

const storageKey = 'plays-address-book'

/** Browsers have none, but beside the local back end they play a phone's. */
export const hasAddressBook = (): boolean => emulatedServicesAddress() !== undefined

export const readAddressBookAccess = async (): Promise<AddressBookAccess> =>
  hasAddressBook() && globalThis.localStorage?.getItem(storageKey) ? 'granted' : 'askable'

/** Shows the system's question unless that is answered. */
export const requestAddressBookAccess = async (): Promise<AddressBookAccess> => {
  if (!hasAddressBook()) return 'refused'
  if (!globalThis.confirm?.(t('permissions:contactsQuestion'))) return 'askable'
  globalThis.localStorage?.setItem(storageKey, 'true')
  return 'granted'
}

export const readAddressBook = async (): Promise<DeviceContact[]> => {
  const address = emulatedServicesAddress()
  if (!address) return []
  const response = await fetch(`${address}/sample-contacts`)
  const {contacts}: {contacts: AddressBookEntry[]} = await response.json()
  return toDeviceContacts(contacts)
}

export const openAddressBookSettings = async (): Promise<void> => undefined
