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

/** Updates the cached list of benefits. Cancels running fetches, which would overwrite it with old data. */
export const updateCachedBenefits = async (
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

type BenefitPayload = {benefit: BenefitFields; type: 'benefit'}
const toRecordFields = (fields: BenefitFields) => fields as Partial<BenefitRecord>

export const useCreateBenefitMutation = (communityId: string) => {
  const client = useQueryClient()
  return useApiCreateMutation<string, BenefitPayload & {requestId: string}>({
    onSuccess: (benefitId, {benefit}) =>
      updateCachedBenefits(client, communityId, benefits => [
        ...benefits,
        {...toRecordFields(benefit), benefitId: benefitId ?? ''},
      ]),
  })
}

export const useUpdateBenefitMutation = (communityId: string) => {
  const client = useQueryClient()
  return useApiUpdateMutation<unknown, BenefitPayload & {asRead: BenefitFields; benefitId: string}>(
    {
      // Another leader may have changed the benefit.
      onError: () => client.invalidateQueries({queryKey: CommunityStateQueryKey(communityId)}),
      onSuccess: async (_, {benefit, benefitId}) => {
        await updateCachedBenefits(client, communityId, benefits =>
          benefits.map(shown =>
            shown.benefitId === benefitId ? {...shown, ...toRecordFields(benefit)} : shown,
          ),
        )
        refetchCommunityState(client, communityId)
      },
    },
  )
}

export const useDeleteBenefitMutation = (communityId: string) => {
  const client = useQueryClient()
  return useApiRemoveMutation<unknown, {benefitId: string; type: 'benefit'}>({
    onSuccess: (_, {benefitId}) =>
      updateCachedBenefits(client, communityId, benefits =>
        benefits.filter(shown => shown.benefitId !== benefitId),
      ),
  })
}
