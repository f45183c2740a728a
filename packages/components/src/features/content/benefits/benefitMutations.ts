import {type QueryClient, useQueryClient} from '@tanstack/react-query'
import type {BenefitRecord} from '@/model/content/benefitRecord'
import {
  useApiCreateMutation,
  useApiRemoveMutation,
  useApiUpdateMutation,
} from '@/model/data/calls/apiQueries'
import {type CommunityState, CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {refetchCommunityState} from '@/model/roles/roleQueries'
import type {BenefitFields} from './benefitForm'

type Benefits = readonly BenefitRecord[]

/** Changes the list that the group's state holds; a fetch under way would undo it. */
export const changeBenefits = async (
  client: QueryClient,
  communityId: string,
  change: (benefits: Benefits) => Benefits,
) => {
  const queryKey = CommunityStateQueryKey(communityId)
  await client.cancelQueries({queryKey})
  client.setQueryData<CommunityState>(
    queryKey,
    state => state && {...state, benefits: [...change(state.benefits ?? [])]},
  )
}

type Written = {benefit: BenefitFields; type: 'benefit'}
const asShown = (fields: BenefitFields) => fields as Partial<BenefitRecord>

export const useCreateBenefitMutation = (communityId: string) => {
  const client = useQueryClient()
  return useApiCreateMutation<string, Written & {requestId: string}>({
    onSuccess: (benefitId, {benefit}) =>
      changeBenefits(client, communityId, benefits => [
        ...benefits,
        {...asShown(benefit), benefitId: benefitId ?? ''},
      ]),
  })
}

export const useUpdateBenefitMutation = (communityId: string) => {
  const client = useQueryClient()
  return useApiUpdateMutation<unknown, Written & {asRead: BenefitFields; benefitId: string}>({
    // Another leader may have changed it.
    onError: () => client.invalidateQueries({queryKey: CommunityStateQueryKey(communityId)}),
    onSuccess: async (_, {benefit, benefitId}) => {
      await changeBenefits(client, communityId, benefits =>
        benefits.map(shown =>
          shown.benefitId === benefitId ? {...shown, ...asShown(benefit)} : shown,
        ),
      )
      refetchCommunityState(client, communityId)
    },
  })
}

export const useDeleteBenefitMutation = (communityId: string) => {
  const client = useQueryClient()
  return useApiRemoveMutation<unknown, {benefitId: string; type: 'benefit'}>({
    onSuccess: (_, {benefitId}) =>
      changeBenefits(client, communityId, benefits =>
        benefits.filter(shown => shown.benefitId !== benefitId),
      ),
  })
}
