/** The plan editor's open overlay or save state. */
export enum EditMembershipTierUiState {
  IDLE = 0,
  BILLING_INTERVAL_PICKER = 1,
  CANNOT_EDIT_INTERVAL = 2,
  CANNOT_EDIT_PRICE = 3,
  SAVE_PENDING = 4,
  SAVE_COMPLETE = 5,
  SAVE_ERROR = 6,
  GO_BACK = 7,
}
