import type {QueryClient} from '@tanstack/react-query'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import type {UserSettingsRootState} from '@/model/auth/settings/userSettingsSelectors'
import {CleanUpOneThreadListeners} from '@/model/data/database/Listeners'
import {isInForeground} from '@/model/device/isInForeground'
import {
  type CommunitiesRootState,
  selectActiveUserBelongsToSupportCommunity,
  selectCommunityMember,
} from '@/model/groups/communitiesSelectors'
import {PhotosFirebase} from '@/model/media/PhotosFirebase'
import type {PhotosRootState} from '@/model/media/photosSelectors'
import type {AppThunk} from '@/model/store/thunk'
import {addMonths} from '@/model/time/dates'
import type {MessageRecord} from '../chatRecords'
import type {ReactionsRootState} from '../reactions/reactionsSelectors'
import {
  ActiveThreadIdSelector,
  selectThreadJoinedAtTimestamps,
  type ThreadsRootState,
} from '../threadsSelectors'
import {THREAD_TYPE_COMMUNITY, THREAD_TYPE_DIRECT, ThreadTypeUtils} from '../threadTypes'
import {AttachDeletionsListener} from './deletions'
import {
  findHistoryStart,
  LoadAndListenForThreadMessages,
  messagesPath,
  getNewestMessageTime,
} from './messages'
import {AttachChatPollsListener} from './polls'
import {AttachThreadReactionListener} from './reactions'
import {attachChatUpdatesListener, attachThreadUpdatesListener} from './updates'

type ChatRootState = AuthRootState & PhotosRootState & ReactionsRootState & ThreadsRootState

/** A conversation that is open behind another app isn't being read, and the system may close the app. */
const isBeingRead = (state: ThreadsRootState, threadId: string) =>
  ActiveThreadIdSelector(state) === threadId && isInForeground()

/**
 * Attaches the listeners for the content of a topic or of a group's announcements. They stay
 * attached when the screen closes. Calling it again has no effect.
 */
export const AttachThreadListeners =
  ({
    communityId,
    queryClient,
    threadId,
    userId,
  }: {
    communityId: string
    queryClient: QueryClient
    threadId: string
    userId: string
  }): AppThunk<
    void,
    ChatRootState & Pick<CommunitiesRootState, 'communities'> & UserSettingsRootState
  > =>
  (dispatch, getState) => {
    if (!threadId || !communityId) return
    const state = getState()
    const joinedAt = selectCommunityMember(state, communityId, userId)?.joinTimestamp ?? 0
    const isSupport = selectActiveUserBelongsToSupportCommunity(state) === true
    const newest = getNewestMessageTime(state, threadId)

    const isAutomatic = ({source}: MessageRecord) =>
      source === 'prePopulated'
        ? isSupport || communityId === 'support'
        : source === 'supportBot' && isSupport
    const isUnread = (message: MessageRecord) =>
      !message.deleted &&
      (message.createdAt ?? 0) >= joinedAt &&
      !isBeingRead(getState(), threadId) &&
      !isAutomatic(message) &&
      message.ownerId !== userId

    const path = messagesPath({communityId, threadId, threadType: THREAD_TYPE_COMMUNITY})
    void dispatch(LoadAndListenForThreadMessages(threadId, path, newest, isUnread))
    const updatesSince = Math.max(newest, addMonths(joinedAt, -1))
    dispatch(attachThreadUpdatesListener(communityId, threadId, updatesSince))
    void dispatch(AttachThreadReactionListener(threadId))
    dispatch(AttachChatPollsListener(threadId, queryClient, 0))
  }

/**
 * Attaches the listeners for the content of any other chat. If new members can only read messages
 * since they joined, this does nothing until the chat state is loaded, and must then be called
 * again.
 */
export const AttachListenersForOnePrivateChat =
  ({
    queryClient,
    threadId,
    threadSubType = '',
    threadType,
  }: {
    queryClient: QueryClient
    threadId: string
    threadSubType?: string
    threadType: string
  }): AppThunk<void, ChatRootState> =>
  (dispatch, getState) => {
    const state = getState()
    const hasChatState = () => selectThreadJoinedAtTimestamps(getState())[threadId] !== undefined
    const thread = {threadId, threadSubType, threadType}
    const start = findHistoryStart(state, thread)
    if (start === undefined) return
    const userId = selectActiveUserId(state)
    const since = Math.max(start, getNewestMessageTime(state, threadId))

    // If the user has a chat state, it contains the unread count.
    const isUnread = ({deleted, ownerId}: MessageRecord) =>
      !deleted &&
      ThreadTypeUtils.IsFeatureBased(threadType) &&
      !hasChatState() &&
      !isBeingRead(getState(), threadId) &&
      ownerId !== userId

    const path = messagesPath(thread)
    void dispatch(LoadAndListenForThreadMessages(threadId, path, since, isUnread))
    dispatch(attachChatUpdatesListener(threadId, since))
    void dispatch(AttachThreadReactionListener(threadId))
    void dispatch(AttachDeletionsListener(threadId))
    if (!ThreadTypeUtils.IsFeatureBased(threadType)) {
      void dispatch(PhotosFirebase.attachPrivateChatPhotoListener(threadId, start))
    }
    if (threadType !== THREAD_TYPE_DIRECT) {
      dispatch(AttachChatPollsListener(threadId, queryClient, start))
    }
  }

export const DetachThreadListeners = (threadId: string) => CleanUpOneThreadListeners(threadId)
