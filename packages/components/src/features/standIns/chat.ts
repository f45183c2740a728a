import type {QueryClient} from '@tanstack/react-query'
import type {AppThunk} from '../store/thunk'

/** Waits for the chat area: no chat is open whose read mark could be kept. */
export const FirebaseMaybeUpdateThreadLastReadTimestamp = (): AppThunk<Promise<void>> => async () =>
  undefined

/** Waits for the chat area: there is no support chat yet. */
export const AttachSupportChatListeners = (): AppThunk => () => undefined

/** Waits for the chat area: what all and what one person have read of a group's topics. */
export const AttachCommunityThreadStateListener =
  (_communityId: string): AppThunk =>
  () =>
    undefined
export const AttachCommunityPerUserThreadStateListener =
  (_userId: string, _communityId: string): AppThunk =>
  () =>
    undefined

/** Waits for the chat area: the messages of one event. */
export const AttachListenersForOnePrivateChat =
  (_chat: {queryClient: QueryClient; threadId: string; threadType: string}): AppThunk =>
  () =>
    undefined
