import {useQuery, useQueryClient} from '@tanstack/react-query'
import {useEffect} from 'react'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {MINUTE} from '@/model/time/durations'
import {type Inbox, InboxFirebase} from './InboxFirebase'

export const InboxQueryKey = (userId: string) => ['/inbox/notifications/', userId] as const

const oldestTime = (inbox: Inbox) => {
  const times = Object.values(inbox).map(({lastModifiedAt = 0}) => lastModifiedAt)
  return times.length > 0 ? Math.min(...times) : 0
}

/** The newest inbox items, kept up to date by a listener. */
export const useInboxNotificationsQuery = (userId: string) => {
  const {E2E_TEST_MODE} = useZorviConfig()
  const client = useQueryClient()
  const query = useQuery({
    enabled: userId !== '',
    gcTime: E2E_TEST_MODE ? 0 : Infinity,
    // While offline, a paused query would look like an empty inbox.
    networkMode: 'always',
    queryFn: () => InboxFirebase.FetchInboxNotifications(userId),
    queryKey: InboxQueryKey(userId),
    staleTime: E2E_TEST_MODE ? 0 : 10 * MINUTE,
  })

  const {data} = query
  useEffect(() => {
    if (!data) return
    const change = (update: (inbox: Inbox) => Inbox) =>
      client.setQueryData<Inbox>(InboxQueryKey(userId), inbox => inbox && update(inbox))
    InboxFirebase.AttachInboxNotificationsListener({
      onChange: ({notification, notificationId}) =>
        change(inbox => ({...inbox, [notificationId]: notification})),
      onRemove: ({notificationId}) => change(({[notificationId]: _removed, ...others}) => others),
      startTimestamp: oldestTime(data),
      userId,
    })
  }, [client, data, userId])

  return query
}
