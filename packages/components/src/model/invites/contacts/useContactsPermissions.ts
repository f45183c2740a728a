import {type QueryClient, useQuery, useQueryClient} from '@tanstack/react-query'
import {AppState} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {HOUR} from '@/model/time/durations'
import {
  requestAddressBookAccess,
  hasAddressBook,
  openAddressBookSettings,
  readAddressBookAccess,
} from './addressBook'

const invalidateContactsPermissionsQuery = (queryClient: QueryClient) =>
  queryClient.invalidateQueries({queryKey: ['contactsPermissions']})

/** The phone's own contacts; what the back end knows of them stands under other keys. */
export const InvalidateContactsQuery = (queryClient: QueryClient) =>
  queryClient.invalidateQueries({queryKey: ['contacts']})

/** Whether the app may read the phone's contacts, and how to ask for it. */
export const useContactsPermissions = ({enabled}: {enabled: boolean}) => {
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const {data: access, isPending} = useQuery({
    enabled,
    networkMode: 'always',
    queryFn: readAddressBookAccess,
    queryKey: ['contactsPermissions'],
    staleTime: HOUR,
  })
  const invalidate = () => invalidateContactsPermissionsQuery(queryClient)

  const refetchContacts = () => {
    void invalidate()
    void InvalidateContactsQuery(queryClient)
  }

  const openSettings = async () => {
    const subscription = AppState.addEventListener('change', state => {
      if (state !== 'active') return
      subscription.remove()
      refetchContacts()
    })
    await openAddressBookSettings()
  }

  /** Whoever refused for good is led to the system's settings, where the caller wants that. */
  const requestPermissions = async (context: string, openSettingsIfDenied: boolean) => {
    const logged = {context, permission: 'contacts'}
    if ((await readAddressBookAccess()) === 'refused') {
      logger.logEvent(AnalyticsEvent.Permissions_Denied, logged)
      if (openSettingsIfDenied) await openSettings()
      return false
    }
    logger.logEvent(AnalyticsEvent.Permissions_SystemPrompt, logged)
    const isGranted = (await requestAddressBookAccess()) === 'granted'
    logger.logEvent(
      isGranted
        ? AnalyticsEvent.Permissions_SystemPrompt_Allow
        : AnalyticsEvent.Permissions_SystemPrompt_Reject,
      logged,
    )
    setTimeout(refetchContacts, 100)
    return isGranted
  }

  return {
    hasPermissions: access === 'granted',
    invalidate,
    /** There is an address book that the app may not read: somebody can be asked. */
    isMissing: hasAddressBook() && !isPending && access !== 'granted',
    isPending,
    requestPermissions,
  }
}
