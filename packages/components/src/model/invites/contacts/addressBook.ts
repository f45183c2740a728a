import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'
import {t} from '@/translations/translate'
import {type AddressBookEntry, type DeviceContact, toDeviceContacts} from './deviceContact'

/** "refused" is final: the system doesn't ask again, and only its settings can change it. */
type AddressBookAccess = 'askable' | 'granted' | 'refused'

const storageKey = 'plays-address-book'

/** Browsers have no address book. With the local back end, sample contacts replace it. */
export const hasAddressBook = (): boolean => emulatedServicesAddress() !== undefined

export const readAddressBookAccess = async (): Promise<AddressBookAccess> =>
  hasAddressBook() && globalThis.localStorage?.getItem(storageKey) ? 'granted' : 'askable'

/** Shows a permission dialog unless the user has already granted access. */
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
