import {createReducer} from '@reduxjs/toolkit'
import {AppColdStart} from '@/model/store/appActions'
import {addTrackingParams, type TrackingParams} from './links/trackingParams'
import {NavigationActions} from './navigationActions'

export const DrawerState = {CLOSED: 0, OPENED: 1} as const
export type DrawerState = (typeof DrawerState)[keyof typeof DrawerState]

export type NavigationState = {
  drawerState: DrawerState
  /** True once the persisted state is restored and cleaned up, so that screens may render. */
  readyToNavigate: boolean
  trackingParams: TrackingParams
}

const initialState: NavigationState = {
  drawerState: DrawerState.CLOSED,
  readyToNavigate: false,
  trackingParams: {},
}

export const NavigationReducer = createReducer(initialState, builder =>
  builder
    .addCase(NavigationActions.OpenDrawer, state => {
      state.drawerState = DrawerState.OPENED
    })
    .addCase(NavigationActions.CloseDrawer, state => {
      state.drawerState = DrawerState.CLOSED
    })
    .addCase(NavigationActions.LocationChanged, (state, {payload}) => {
      state.trackingParams = addTrackingParams(state.trackingParams ?? {}, payload)
    })
    .addCase(AppColdStart, state => {
      state.drawerState = DrawerState.CLOSED
      state.readyToNavigate = true
    }),
)
