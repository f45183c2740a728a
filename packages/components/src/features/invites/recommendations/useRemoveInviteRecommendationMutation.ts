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

const isMeant = ({phoneNumberLast10, userId}: Dismissal) =>
  userId
    ? (person: InviteRecommendation) => person.userId === userId
    : (person: InviteRecommendation) => person.phoneNumberLast10 === phoneNumberLast10

/** Takes somebody off the list at once, and puts that one back when the back end refuses. */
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
      const index = users.findIndex(isMeant(dismissal))
      change(dismissal, current => current.filter(person => !isMeant(dismissal)(person)))
      return {index, person: users[index]}
    },
  })
}
