import {useMutation, useQueryClient} from '@tanstack/react-query'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {type Inbox, InboxFirebase} from './InboxFirebase'
import {InboxQueryKey} from './useInboxNotificationsQuery'

type ReadOptions = {onMutate?: () => void; userId: string}

/**
 * Marks an item as read, in the cache first. Ids consist of the subject's kind and id, such as
 * "event_<id>".
 */
export const useReadInboxNotificationMutation = ({onMutate, userId}: ReadOptions) => {
  const client = useQueryClient()
  const logger = useLoggingService()
  return useMutation({
    mutationFn: async ({notificationId}: {notificationId: string}) => {
      if (!notificationId) throw new Error('no notificationId')
      await InboxFirebase.MarkOneRead({logger, notificationId, userId})
    },
    networkMode: 'always',
    onMutate: ({notificationId}) => {
      client.setQueryData<Inbox>(InboxQueryKey(userId), inbox => {
        const item = inbox?.[notificationId]
        return item ? {...inbox, [notificationId]: {...item, lastReadAt: Date.now()}} : inbox
      })
      onMutate?.()
    },
  })
}
