/** What the sheet that sells memberships is doing. */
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

/** Nothing may be chosen or closed meanwhile. */
export const isPaywallBusy = (uiState: PaywallUiState) =>
  uiState === PaywallUiState.BUSY || uiState === PaywallUiState.REQUEST_PLAN_STARTED

export type PaywallState = {
  /** 0: the plans. 1: the chosen one, with the card that pays. */
  columnIndex: number
  /** the id of the chosen plan: the list may change while one is looked at */
  priceId: string
  uiState: PaywallUiState
}
