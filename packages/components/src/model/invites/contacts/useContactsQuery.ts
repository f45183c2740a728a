import {useQuery} from '@tanstack/react-query'
import {HOUR} from '@/model/time/durations'
import {readAddressBook} from './addressBook'
import type {DeviceContact} from './deviceContact'
import {useContactsPermissions} from './useContactsPermissions'
import {useUploadContacts} from './useUploadContacts'

const noContacts: DeviceContact[] = []

/**
 * The phone's contacts, once the user has granted access. With `upload`, they are also sent to the back end.
 */
export const useContactsQuery = ({enabled, upload}: {enabled: boolean; upload: boolean}) => {
  const {hasPermissions} = useContactsPermissions({enabled})
  const isOn = enabled && hasPermissions
  const {data: contacts = noContacts} = useQuery({
    enabled: isOn,
    // Reading contacts is slow, so they stay cached. `Infinity`, because timers overflow with long delays and
    // would fire immediately.
    gcTime: Infinity,
    networkMode: 'always',
    queryFn: readAddressBook,
    queryKey: ['contacts'],
    staleTime: 10 * HOUR,
  })
  useUploadContacts(upload && isOn ? contacts : noContacts)
  return contacts
}
