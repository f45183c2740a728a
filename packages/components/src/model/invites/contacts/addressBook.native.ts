import {
  Contact,
  ContactField,
  getPermissionsAsync,
  requestPermissionsAsync,
  type ContactsPermissionResponse,
} from 'expo-contacts'
import {openAppSettings} from '@/model/device/openAppSettings'
import {type DeviceContact, toDeviceContacts} from './deviceContact'

/** "refused" is final: the system doesn't ask again, and only its settings can change it. */
type AddressBookAccess = 'askable' | 'granted' | 'refused'

const toAccess = ({canAskAgain, granted}: ContactsPermissionResponse): AddressBookAccess => {
  if (granted) return 'granted'
  return canAskAgain ? 'askable' : 'refused'
}

export const hasAddressBook = (): boolean => true

/** Access to selected contacts only also counts as granted. */
export const readAddressBookAccess = async (): Promise<AddressBookAccess> =>
  toAccess(await getPermissionsAsync())

/** Shows the system's permission dialog unless the user has already answered it. */
export const requestAddressBookAccess = async (): Promise<AddressBookAccess> =>
  toAccess(await requestPermissionsAsync())

export const readAddressBook = async (): Promise<DeviceContact[]> => {
  const entries = await Contact.getAllDetails([
    ContactField.FAMILY_NAME,
    ContactField.FULL_NAME,
    ContactField.GIVEN_NAME,
    ContactField.PHONES,
  ])
  return toDeviceContacts(
    entries.map(({familyName, fullName, givenName, id, phones}) => ({
      firstName: givenName,
      id,
      lastName: familyName,
      name: fullName,
      phoneNumbers: phones?.map(({label, number}) => ({
        // iOS has a separate label for iPhones. They receive text messages, unlike landlines.
        label: label === 'iPhone' ? 'mobile' : label,
        number,
      })),
    })),
  )
}

export const openAddressBookSettings = (): Promise<void> => openAppSettings()
