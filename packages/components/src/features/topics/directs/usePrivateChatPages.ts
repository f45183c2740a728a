/*
 * Loads private chats page by page with an infinite query and copies each page into the store. The
 * query function fetches a page, starts a check of stored chats that the page should have
 * contained, and then dispatches the batch. The returned page is what nextCursor uses to find the
 * start of the following one.
 */
import {type InfiniteData, useInfiniteQuery, useQueryClient} from '@tanstack/react-query'
import {useEffect} from 'react'
import {useSelector, useStore} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {type ChatCursor, RemoveChatIfDeleted, LoadPrivateChats} from '@/model/chat/ChatFirebase'
import {UserChatStateBatchLoaded} from '@/model/chat/threadsActions'
import {
  AllThreadLastActivityTimestampsSelector,
  AllThreadsSelector,
  type ThreadsRootState,
} from '@/model/chat/threadsSelectors'
import {readWhileConnected} from '@/model/data/database/writeWhileConnected'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {MINUTE, WEEK} from '@/model/time/durations'
import {batchSize, nextCursor, findMissing} from './privateChatPages'

/**
 * Shortens both arrays, since React Query pairs pages and parameters by index. Without cached data
 * the result is undefined, and setQueryData then writes nothing.
 */
const keepFirstPage = <Page>(data: InfiniteData<Page> | undefined) =>
  data && {pageParams: data.pageParams.slice(0, 1), pages: data.pages.slice(0, 1)}

/** Loads the user's private chats of a type into the store, the latest first. */
export const usePrivateChatPages = (threadType: string) => {
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  const store = useStore<ThreadsRootState>()
  const userId = useSelector(selectActiveUserId)
  // The effect depends on this string because a key array would be new on each render, and the
  // cleanup would then drop the later pages every time.
  const queryHash = JSON.stringify(['userChatState', threadType, userId])

  // React Query refetches all cached pages once they are stale. Keeps only the first, since the store has the
  // chats anyway.
  useEffect(
    () => () => {
      const queryKey: unknown[] = JSON.parse(queryHash)
      // Keeps the age of the data. Otherwise setQueryData would mark the first page as just loaded
      // and restart its 10 minutes of freshness.
      const updatedAt = queryClient.getQueryState(queryKey)?.dataUpdatedAt
      queryClient.setQueryData<InfiniteData<unknown>>(queryKey, keepFirstPage, {updatedAt})
    },
    [queryClient, queryHash],
  )
  return useInfiniteQuery({
    enabled: userId !== '',
    gcTime: WEEK,
    getNextPageParam: nextCursor,
    initialPageParam: undefined as ChatCursor | undefined,
    networkMode: 'always',
    queryFn: async ({pageParam: cursor}) => {
      const chatStates = await readWhileConnected(() =>
        LoadPrivateChats({batchSize, cursor, threadType, userId}),
      )
      // Read after the response, so changes made during the request are included, and before the
      // batch is dispatched.
      const state = store.getState()
      const storedChats = {
        activeAt: AllThreadLastActivityTimestampsSelector(state),
        threads: AllThreadsSelector(state),
      }
      for (const threadId of findMissing(chatStates, storedChats, {cursor, threadType})) {
        // Neither awaited nor allowed to fail the query: the page is stored and returned whatever
        // these checks find.
        void dispatch(RemoveChatIfDeleted(threadType, threadId, userId)).catch(() => undefined)
      }
      dispatch(UserChatStateBatchLoaded({chatStates, userId}))
      return chatStates
    },
    queryKey: ['userChatState', threadType, userId],
    refetchOnReconnect: false,
    refetchOnWindowFocus: false,
    staleTime: 10 * MINUTE,
  })
}
