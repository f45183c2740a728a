import {createSelector} from '@reduxjs/toolkit'
import {
  type CommunitiesRootState,
  type GroupDiscoveryRootState,
  selectActiveDiscoveryGroup,
} from '@/model/groups/communitiesSelectors'
import type {IcebreakerResponses} from '@/model/groups/communityRecords'
import type {IcebreakersState} from '@/model/groups/icebreakersSlice'
import {emptyRecord} from '@/model/store/emptyRecord'

export type IcebreakersRootState = {communityMemberFields: Partial<IcebreakersState>}

export const selectAllIcebreakerSpecs = (
  state: IcebreakersRootState,
): IcebreakersState['FIELD_MEMBER_FIELD_SPECS'] =>
  state.communityMemberFields.FIELD_MEMBER_FIELD_SPECS ?? emptyRecord
export const selectAllIcebreakerResponses = (
  state: IcebreakersRootState,
): IcebreakersState['FIELD_MEMBER_FIELD_RESPONSES'] =>
  state.communityMemberFields.FIELD_MEMBER_FIELD_RESPONSES ?? emptyRecord
export const selectAllIcebreakerResponseDrafts = (
  state: IcebreakersRootState,
): IcebreakersState['FIELD_MEMBER_FIELD_RESPONSE_DRAFTS'] =>
  state.communityMemberFields.FIELD_MEMBER_FIELD_RESPONSE_DRAFTS ?? emptyRecord

const selectSpecsForCommunity = (
  state: IcebreakersRootState,
  communityId: string,
): IcebreakersState['FIELD_MEMBER_FIELD_SPECS'][string] =>
  selectAllIcebreakerSpecs(state)[communityId] ?? emptyRecord
export const selectAllIcebreakerResponsesForCommunity = (
  state: IcebreakersRootState,
  communityId: string,
): Record<string, IcebreakerResponses> =>
  selectAllIcebreakerResponses(state)[communityId] ?? emptyRecord
export const selectOneMemberIcebreakerResponses = (
  state: IcebreakersRootState,
  communityId: string,
  userId: string,
): IcebreakerResponses =>
  selectAllIcebreakerResponsesForCommunity(state, communityId)[userId] ?? emptyRecord
export const selectOneMemberOneIcebreakerResponse = (
  state: IcebreakersRootState,
  communityId: string,
  userId: string,
  fieldId: string,
) => selectOneMemberIcebreakerResponses(state, communityId, userId)[fieldId]?.valueString ?? ''

/**
 * Returns the group's questions in the order of creation, by which their ids sort. Leaves out
 * deleted ones, which stay in the record.
 */
export const makeCommunityIcebreakerSpecSelector = () =>
  createSelector(selectSpecsForCommunity, specs =>
    Object.values(specs)
      .filter(({deleted}) => !deleted)
      .sort(
        ({fieldId: one = ''}, {fieldId: other = ''}) => Number(one > other) - Number(one < other),
      ),
  )

/** Questions of the group whose page is open. @public */
export const selectActiveGroupPageIcebreakers = createSelector(
  (
    state: GroupDiscoveryRootState &
      IcebreakersRootState &
      Pick<CommunitiesRootState, 'communityProfiles'>,
  ) => selectSpecsForCommunity(state, selectActiveDiscoveryGroup(state)?.communityId ?? ''),
  specs =>
    Object.entries(specs)
      .filter(([, {deleted}]) => !deleted)
      .map(([fieldId, spec]) => ({...spec, fieldId})),
)
