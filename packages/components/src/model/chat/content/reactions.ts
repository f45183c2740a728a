import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {attachAfterFirstRead, subscribeToList} from '@/model/data/database/loadAndSubscribe'
import type {AppThunk} from '@/model/store/thunk'
import type {MessageReaction} from '../reactions/reactionRecords'
import {ACTION_REACTIONS_REMOVED, ACTION_REACTIONS_UPDATED} from '../reactions/reactionsActions'
import {
  type ReactionsRootState,
  selectReactionMaxTimestampsPerThread,
  selectReactionMinTimestampsPerThread,
} from '../reactions/reactionsSelectors'

/** How many of the newest reactions are loaded when a conversation is first opened. */
const firstReactions = 500

/** Listens to all reactions since the oldest stored one, because any of them may be removed. */
export const AttachThreadReactionListener =
  (threadId: string): AppThunk<Promise<void>, ReactionsRootState> =>
  (dispatch, getState) => {
    const reactionsInOrder = () =>
      FirebaseDatabase()
        .ref(databasePath`/reactions/${threadId}`)
        .orderByChild('createdAt')

    const findStart = async () => {
      const state = getState()
      if (selectReactionMaxTimestampsPerThread(state)[threadId]) {
        return selectReactionMinTimestampsPerThread(state)[threadId]
      }
      const page = await reactionsInOrder().limitToLast(firstReactions).once('value')
      const newest = Object.values(page.val<Record<string, MessageReaction>>() ?? {})
      return newest.length < firstReactions
        ? 0
        : Math.min(...newest.map(({createdAt = 0}) => createdAt))
    }

    return attachAfterFirstRead('REACTIONS', threadId, async () => {
      const start = await findStart()
      return () =>
        subscribeToList<MessageReaction>(
          'REACTIONS',
          threadId,
          () => reactionsInOrder().startAt(start),
          {
            onChanged: (reactionId, reaction) =>
              dispatch(ACTION_REACTIONS_UPDATED({reactions: {[reactionId]: reaction}, threadId})),
            onLoaded: reactions =>
              dispatch(ACTION_REACTIONS_UPDATED({isComplete: true, reactions, threadId})),
            onRemoved: (reactionId, reaction) =>
              dispatch(ACTION_REACTIONS_REMOVED({reactions: [[reactionId, reaction]], threadId})),
          },
        )
    })
  }
