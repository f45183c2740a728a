import {createAction} from '@reduxjs/toolkit'

export const StripeSubscriptionsLoaded_ByActiveUser = createAction<Record<string, unknown>>(
  'stripe/StripeSubscriptionsLoaded_ByActiveUser',
)
