import type {QueryClient} from '@tanstack/react-query'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {type DatabaseSnapshot, FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {ThreadListeners} from '@/model/data/database/Listeners'
import type {AppThunk} from '@/model/store/thunk'
import type {PollRecord} from '../chatRecords'
import {ChatPollLoaded} from '../threadsActions'

export const PollVotesQueryKey = (pollId: string) => ['pollVotes', pollId] as const

/**
 * Refetches the votes if they were loaded before. Cancels a pending request first, because its
 * response may not include the new vote.
 */
const refetchVotes = async (queryClient: QueryClient, pollId: string) => {
  const votes = {queryKey: PollVotesQueryKey(pollId)}
  await queryClient.cancelQueries(votes)
  await queryClient.refetchQueries(votes)
}

/**
 * Listens to a chat's polls. A poll record changes with each vote, so its votes are refetched too.
 */
export const AttachChatPollsListener =
  (threadId: string, queryClient: QueryClient, since: number): AppThunk =>
  dispatch => {
    const store = (snapshot: DatabaseSnapshot) => {
      const {key: pollId} = snapshot
      const poll = snapshot.val<PollRecord>()
      if (!pollId || !poll) return
      dispatch(ChatPollLoaded({poll, pollId, threadId}))
      void refetchVotes(queryClient, pollId)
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
