/** The state of the membership paywall. */
export const PaywallUiState = {
  BUSY: 0,
  CHANGE_SUBSCRIPTION_PRICE_ERROR: 2,
  CREATING_PAYMENT_INTENT: 3,
  ERROR_PAYMENT_METHOD: 9,
  ERROR_PRODUCT_ALREADY_PROVISIONED: 10,
  ERROR_TESTMODE_USER: 8,
  IDLE: 1,
  MEMBERSHIP_SUCCESS: 4,
  REQUEST_PLAN_ERROR: 7,
  REQUEST_PLAN_STARTED: 5,
  REQUEST_PLAN_SUCCESS: 6,
} as const
export type PaywallUiState = (typeof PaywallUiState)[keyof typeof PaywallUiState]

/** While busy, the user can't select a plan or close the paywall. */
export const isPaywallBusy = (uiState: PaywallUiState) =>
  uiState === PaywallUiState.BUSY || uiState === PaywallUiState.REQUEST_PLAN_STARTED

export type PaywallState = {
  /** 0: the list of plans; 1: the selected plan with the payment card. */
  columnIndex: number
  /** the id of the selected plan; an index could change with the list */
  priceId: string
  uiState: PaywallUiState
}
