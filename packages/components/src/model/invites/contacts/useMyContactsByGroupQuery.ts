import {useSelector} from 'react-redux'
import {selectUserSettings} from '@/model/auth/settings/userSettingsSelectors'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {DAY, HOUR} from '@/model/time/durations'

export const MyContactsByGroupQueryKey = (communityId: string) =>
  ['myContactsByGroup', communityId] as const

/** The user's contacts who are members of a group. */
export const useMyContactsByGroupQuery = ({
  communityId,
  enabled,
}: {
  communityId: string
  enabled: boolean
}) => {
  const {contactsEnabled = false} = useSelector(selectUserSettings)
  return useApiFetchQuery<{users?: {userId: string}[]}>(
    {communityId, type: 'myContacts'},
    {
      enabled: enabled && communityId !== '' && contactsEnabled,
      gcTime: 7 * DAY,
      queryKey: MyContactsByGroupQueryKey(communityId),
      staleTime: HOUR,
    },
  )
}
