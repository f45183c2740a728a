import {
  Contact,
  ContactField,
  getPermissionsAsync,
  requestPermissionsAsync,
  type ContactsPermissionResponse,
} from 'expo-contacts'
import {Linking} from 'react-native'
import {type DeviceContact, toDeviceContacts} from './deviceContact'

/** "refused" is for good: the system asks no more, and only its settings can change that. */
type AddressBookAccess = 'askable' | 'granted' | 'refused'

const toAccess = ({canAskAgain, granted}: ContactsPermissionResponse): AddressBookAccess => {
  if (granted) return 'granted'
  return canAskAgain ? 'askable' : 'refused'
}

export const hasAddressBook = (): boolean => true

/** Whoever shares selected contacts only has allowed it too. */
export const readAddressBookAccess = async (): Promise<AddressBookAccess> =>
  toAccess(await getPermissionsAsync())

/** Shows the system's question unless that is answered. */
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
        // One of several kinds of mobile phones: it takes text messages, which the number at home doesn't.
        label: label === 'iPhone' ? 'mobile' : label,
        number,
      })),
    })),
  )
}

export const openAddressBookSettings = (): Promise<void> => Linking.openSettings()
