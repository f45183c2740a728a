import {useQueryClient} from '@tanstack/react-query'
import {useApiRemoveMutation} from '@/model/data/calls/apiQueries'
import type {InviteRecommendation} from './inviteRecommendation'
import {
  type InviteRecommendationsData,
  InviteRecommendationsQueryKey,
} from './useInviteRecommendations'

type Dismissal = {
  communityId: string
  phoneNumberLast10?: string
  type: 'inviteRecommendation'
  userId?: string
}

const matches = ({phoneNumberLast10, userId}: Dismissal) =>
  userId
    ? (person: InviteRecommendation) => person.userId === userId
    : (person: InviteRecommendation) => person.phoneNumberLast10 === phoneNumberLast10

/** Removes a recommendation optimistically, and restores it if the request fails. */
export const useRemoveInviteRecommendationMutation = () => {
  const queryClient = useQueryClient()
  const change = (
    {communityId}: Dismissal,
    edit: (users: InviteRecommendation[]) => InviteRecommendation[],
  ) =>
    queryClient.setQueryData<InviteRecommendationsData>(
      InviteRecommendationsQueryKey(communityId),
      data => data && {...data, users: edit(data.users ?? [])},
    )

  return useApiRemoveMutation<unknown, Dismissal, {index: number; person?: InviteRecommendation}>({
    networkMode: 'always',
    onError: (_error, dismissal, removed) => {
      const {index = 0, person} = removed ?? {}
      if (person) change(dismissal, users => users.toSpliced(index, 0, person))
    },
    onMutate: dismissal => {
      const key = InviteRecommendationsQueryKey(dismissal.communityId)
      const users = queryClient.getQueryData<InviteRecommendationsData>(key)?.users ?? []
      const index = users.findIndex(matches(dismissal))
      change(dismissal, current => current.filter(person => !matches(dismissal)(person)))
      return {index, person: users[index]}
    },
  })
}
