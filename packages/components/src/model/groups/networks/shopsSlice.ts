import {createReducer, isAnyOf} from '@reduxjs/toolkit'
import {SigningOutAction} from '@/model/auth/authActions'
import {AppReset} from '@/model/store/appActions'
import {ShopsActions} from '../groupsActions'

type ShopsState = {
  shopPresentation: Record<string, {[field: string]: unknown; shopId: string}>
}

const initialState: ShopsState = {shopPresentation: {}}

export const ShopsReducer = createReducer(initialState, builder =>
  builder
    .addCase(ShopsActions.UpdateShopPresentation, (state, {payload: {presentation, shopId}}) => {
      if (!shopId) return
      if (presentation) state.shopPresentation[shopId] = {...presentation, shopId}
      else delete state.shopPresentation[shopId]
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
