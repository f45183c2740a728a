import type {QueryClient} from '@tanstack/react-query'
import {attachListener} from '../../data/database/attachListener'
import {databasePath} from '../../data/database/databasePath'
import {type DatabaseSnapshot, FirebaseDatabase} from '../../data/database/FirebaseDatabase'
import {ThreadListeners} from '../../data/database/Listeners'
import type {AppThunk} from '../../store/thunk'
import type {PollRecord} from '../chatRecords'
import {ChatPollLoaded} from '../threadsActions'

export const PollVotesQueryKey = (pollId: string) => ['pollVotes', pollId] as const

/** A changed poll is also the sign that somebody has voted. */
export const AttachChatPollsListener =
  (threadId: string, queryClient: QueryClient, since: number): AppThunk =>
  dispatch => {
    const store = (snapshot: DatabaseSnapshot) => {
      const {key: pollId} = snapshot
      const poll = snapshot.val<PollRecord>()
      if (!pollId || !poll) return
      dispatch(ChatPollLoaded({poll, pollId, threadId}))
      void queryClient.refetchQueries({queryKey: PollVotesQueryKey(pollId)})
    }
    attachListener(
      ThreadListeners,
      'POLLS',
      threadId,
      () =>
        FirebaseDatabase()
          .ref(databasePath`/polls/byChat/${threadId}`)
          .orderByChild('createdAt')
          .startAt(since),
      {child_added: store, child_changed: store},
    )
  }
