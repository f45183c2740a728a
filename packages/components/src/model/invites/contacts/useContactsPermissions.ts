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

/**
 * Invalidates the contacts read from the phone. Data that the back end derives from them has other query
 * keys.
 */
export const InvalidateContactsQuery = (queryClient: QueryClient) =>
  queryClient.invalidateQueries({queryKey: ['contacts']})

/** The permission to read the phone's contacts, and a function that requests it. */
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

  /**
   * If the user has denied access permanently, the system settings open instead, provided that the caller
   * wants it.
   */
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
    /** Whether the device has an address book that the app may not read yet. */
    isMissing: hasAddressBook() && !isPending && access !== 'granted',
    isPending,
    requestPermissions,
  }
}
