import {useQueryClient} from '@tanstack/react-query'
import {PollVotesQueryKey} from '@/model/chat/content/polls'
import {useApiFetchQuery, useApiUpdateMutation} from '@/model/data/calls/apiQueries'

export type Voter = {fullName?: string; profilePhotoUrl?: string; userId: string}
/** By option id. */
export type PollVotes = Record<string, readonly Voter[]>

export const usePollVotesQuery = (pollId: string, {enabled = true} = {}) =>
  useApiFetchQuery<PollVotes>(
    {pollId, type: 'poll'},
    {enabled: enabled && pollId !== '', queryKey: PollVotesQueryKey(pollId)},
  )

type VotePayload = {optionId: string; pollId: string; type: 'pollVote'; vote: boolean}

/** Adds or removes the user's vote for an option. */
export const useUpdatePollVoteMutation = (userId: string) => {
  const queryClient = useQueryClient()
  return useApiUpdateMutation<unknown, VotePayload>({
    networkMode: 'always',
    onSuccess: (_, {optionId, pollId, vote}) =>
      queryClient.setQueryData<PollVotes>(PollVotesQueryKey(pollId), votes => {
        // The refreshed votes may already include this one.
        const others = (votes?.[optionId] ?? []).filter(voter => voter.userId !== userId)
        return {...votes, [optionId]: vote ? [...others, {userId}] : others}
      }),
  })
}
