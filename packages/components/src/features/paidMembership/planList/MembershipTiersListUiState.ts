export const MembershipTiersListUiState = {
  DELETE_COMPLETE: 3,
  IDLE: 0,
  SAVE_COMPLETE: 2,
  SAVE_ERROR: 4,
  SAVE_PENDING: 1,
} as const
export type MembershipTiersListUiState =
  (typeof MembershipTiersListUiState)[keyof typeof MembershipTiersListUiState]
