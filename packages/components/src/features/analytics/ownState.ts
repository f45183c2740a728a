/** What the counters and the feature service read of other areas' slices. */
export type SignedInState = {auth: {activeUserId?: string; authState?: string}}
export type ActiveGroupState = {communities: {FIELD_ACTIVE_COMMUNITY_ID?: string}}

export const selectSignedInUserId = (state: SignedInState) => state.auth.activeUserId ?? ''
export const selectActiveGroupId = (state: ActiveGroupState) =>
  state.communities.FIELD_ACTIVE_COMMUNITY_ID ?? ''
