import {type QueryClient, useQueryClient} from '@tanstack/react-query'
import {useContext, useEffect} from 'react'
import {useSelector} from 'react-redux'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {findHistoryStart} from '@/model/chat/content/messages'
import type {ThreadsRootState} from '@/model/chat/threadsSelectors'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {type DatabaseSnapshot, FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {ThreadListeners} from '@/model/data/database/Listeners'
import {HOUR} from '@/model/time/durations'

/** The metadata of the linked page. */
export type ChatLinkPreviewRecord = {
  createdAt?: number
  description?: string
  imageHeight?: number
  imageUrl?: string
  imageWidth?: number
  title?: string
  url?: string
}

/** By message id. */
type LinkPreviews = Record<string, ChatLinkPreviewRecord>

const LinkPreviewsQueryKey = (chatId: string) => ['linkPreviews', chatId] as const

/**
 * Loads the link previews of a conversation. With `select`, a row rerenders only when its own preview
 * changes.
 */
export const useLinkPreviewsQuery = <Selected = LinkPreviews | null>(
  chatId: string,
  select?: (previews: LinkPreviews | null) => Selected,
) =>
  useApiFetchQuery<LinkPreviews, Selected>(
    {chatId, type: 'chatLinkPreviews'},
    {
      enabled: chatId !== '',
      gcTime: 7 * 24 * HOUR,
      queryKey: LinkPreviewsQueryKey(chatId),
      select,
      staleTime: HOUR,
    },
  )

const attachLinkPreviewsListener = (queryClient: QueryClient, chatId: string, since: number) => {
  const updatePreviews = (changed: LinkPreviews, removed = '') =>
    queryClient.setQueryData<LinkPreviews>(LinkPreviewsQueryKey(chatId), previews => {
      const {[removed]: _, ...rest} = {...previews, ...changed}
      return rest
    })
  const storePreview = (snapshot: DatabaseSnapshot) => {
    const preview = snapshot.val<ChatLinkPreviewRecord>()
    if (snapshot.key && preview) updatePreviews({[snapshot.key]: preview})
  }
  attachListener(
    ThreadListeners,
    'LINK_PREVIEWS',
    chatId,
    () =>
      FirebaseDatabase()
        .ref(databasePath`/chatLinkPreviews/${chatId}`)
        .orderByChild('createdAt')
        .startAt(since),
    {
      child_added: storePreview,
      child_changed: storePreview,
      child_removed: ({key}) => {
        if (key) updatePreviews({}, key)
      },
    },
  )
}

/** Loads the link previews of the open conversation and keeps them up to date. */
export const useLinkPreviewsListener = () => {
  const queryClient = useQueryClient()
  const {threadId, threadSubType, threadType} = useContext(ChatScreenContext)
  const {data} = useLinkPreviewsQuery(threadId)
  const isLoaded = data !== undefined
  const start = useSelector((state: ThreadsRootState) =>
    findHistoryStart(state, {threadId, threadSubType, threadType}),
  )
  useEffect(() => {
    if (!isLoaded || start === undefined) return
    const cachedPreviews =
      queryClient.getQueryData<LinkPreviews>(LinkPreviewsQueryKey(threadId)) ?? {}
    const times = Object.values(cachedPreviews).map(({createdAt = 0}) => createdAt)
    attachLinkPreviewsListener(queryClient, threadId, Math.max(start, ...times))
  }, [isLoaded, queryClient, start, threadId])
}
