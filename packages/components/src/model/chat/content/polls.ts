import type {QueryClient} from '@tanstack/react-query'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {type DatabaseSnapshot, FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {ThreadListeners} from '@/model/data/database/Listeners'
import type {AppThunk} from '@/model/store/thunk'
import type {PollRecord} from '../chatRecords'
import {ChatPollLoaded} from '../threadsActions'

export const PollVotesQueryKey = (pollId: string) => ['pollVotes', pollId] as const

/** An answer that is on its way may be older than the vote; a first one would be waited for. */
const fetchVotesAnew = async (queryClient: QueryClient, pollId: string) => {
  const votes = {queryKey: PollVotesQueryKey(pollId)}
  await queryClient.cancelQueries(votes)
  await queryClient.refetchQueries(votes)
}

/** A changed poll is also the sign that somebody has voted. */
export const AttachChatPollsListener =
  (threadId: string, queryClient: QueryClient, since: number): AppThunk =>
  dispatch => {
    const store = (snapshot: DatabaseSnapshot) => {
      const {key: pollId} = snapshot
      const poll = snapshot.val<PollRecord>()
      if (!pollId || !poll) return
      dispatch(ChatPollLoaded({poll, pollId, threadId}))
      void fetchVotesAnew(queryClient, pollId)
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
