import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {attachAfterFirstRead, subscribeToList} from '@/model/data/database/loadAndSubscribe'
import type {AppThunk} from '@/model/store/thunk'
import type {MessageReaction} from '../reactions/reactionRecords'
import {ACTION_REACTIONS_REMOVED, ACTION_REACTIONS_UPDATED} from '../reactions/reactionsActions'
import {
  AllMessageReactionsSelector,
  type ReactionsRootState,
  selectReactionMaxTimestampsPerThread,
  selectReactionMinTimestampsPerThread,
} from '../reactions/reactionsSelectors'

/** How many of the newest reactions are loaded when a conversation is opened. */
const newestReactions = 500

/**
 * Listens to the newest reactions, including stored ones, because any of them may be removed. Older stored
 * reactions stay as they are: there can be thousands.
 */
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
        const messages = Object.values(AllMessageReactionsSelector(state)[threadId] ?? {})
        const times = messages
          .flatMap(reactions => Object.values(reactions))
          .map(({createdAt = 0}) => createdAt)
          .sort((one, other) => other - one)
        return times[newestReactions - 1] || selectReactionMinTimestampsPerThread(state)[threadId]
      }
      const page = await reactionsInOrder().limitToLast(newestReactions).once('value')
      const newest = Object.values(page.val<Record<string, MessageReaction>>() ?? {})
      return newest.length < newestReactions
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
              dispatch(ACTION_REACTIONS_UPDATED({completeSince: start, reactions, threadId})),
            onRemoved: (reactionId, reaction) =>
              dispatch(ACTION_REACTIONS_REMOVED({reactions: [[reactionId, reaction]], threadId})),
          },
        )
    })
  }
