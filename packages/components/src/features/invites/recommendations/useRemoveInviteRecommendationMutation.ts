import {useMutationState} from '@tanstack/react-query'
import {useApiRemoveMutation} from '@/model/data/calls/apiQueries'
import type {InviteRecommendation} from './inviteRecommendation'

type Dismissal = {
  communityId: string
  phoneNumberLast10?: string
  type: 'inviteRecommendation'
  userId?: string
}

const mutationKey = ['removeInviteRecommendation']

/** Removes a recommendation. Until the request fails, `useIsDismissed` hides it from lists. */
export const useRemoveInviteRecommendationMutation = () =>
  useApiRemoveMutation<unknown, Dismissal>({
    // A list requested before the back end has stored the removal contains the person, and is cached for a day.
    gcTime: Infinity,
    mutationKey,
    networkMode: 'always',
  })

/** Whether the user has removed a recommendation since the app started. */
export const useIsDismissed = (communityId: string) => {
  const dismissals = useMutationState({
    filters: {mutationKey, predicate: ({state}) => state.status !== 'error'},
    select: ({state}) => state.variables as Dismissal,
  }).filter(dismissal => dismissal.communityId === communityId)
  return (person: InviteRecommendation) =>
    dismissals.some(({phoneNumberLast10, userId}) =>
      userId ? userId === person.userId : phoneNumberLast10 === person.phoneNumberLast10,
    )
}
