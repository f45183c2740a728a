import {useQuery} from '@tanstack/react-query'
import {useEffect} from 'react'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {DAY, MINUTE} from '@/model/time/durations'
import {LogInviteLoaded} from './inviteEvents'
import {InvitesFirebase} from './InvitesFirebase'

/** Loads an invitation; null if it doesn't exist. */
export const usePersonalInviteQuery = (inviteId: string) => {
  const logger = useLoggingService()
  const {E2E_TEST_MODE} = useZorviConfig()
  const query = useQuery({
    enabled: inviteId !== '',
    gcTime: 7 * DAY,
    // Fails while offline instead of pausing, because the user is waiting for the link to open.
    networkMode: 'always',
    queryFn: async () => {
      const invite = await InvitesFirebase.LoadPersonalInvite(inviteId)
      return invite && {...invite, inviteId}
    },
    queryKey: ['personalInvite', inviteId],
    refetchOnReconnect: true,
    retry: false,
    // A missing record may still be on its way to the database.
    staleTime: ({state}) => (state.data && !E2E_TEST_MODE ? 10 * MINUTE : 0),
  })

  const invite = query.data
  useEffect(() => {
    if (invite) LogInviteLoaded(logger, invite)
  }, [invite, logger])
  return query
}
