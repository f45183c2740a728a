import {useQuery} from '@tanstack/react-query'
import {HOUR} from '@/model/time/durations'
import {readAddressBook} from './addressBook'
import type {DeviceContact} from './deviceContact'
import {useContactsPermissions} from './useContactsPermissions'
import {useUploadContacts} from './useUploadContacts'

const noContacts: DeviceContact[] = []

/** The phone's contacts, as soon as they may be read. `upload` tells the back end of them. */
export const useContactsQuery = ({enabled, upload}: {enabled: boolean; upload: boolean}) => {
  const {hasPermissions} = useContactsPermissions({enabled})
  const isOn = enabled && hasPermissions
  const {data: contacts = noContacts} = useQuery({
    enabled: isOn,
    // Reading them again takes long; a longer number than a timer holds would forget them at once.
    gcTime: Infinity,
    networkMode: 'always',
    queryFn: readAddressBook,
    queryKey: ['contacts'],
    staleTime: 10 * HOUR,
  })
  useUploadContacts(upload && isOn ? contacts : noContacts)
  return contacts
}
