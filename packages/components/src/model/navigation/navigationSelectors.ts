import type {AppNavigationState} from './appNavigationSlice'
import type {TrackingParams} from './links/trackingParams'
import {DrawerState, type NavigationState} from './navigationSlice'

type NavigationRootState = {navigation: Partial<NavigationState>}
export type AppNavigationRootState = {appNavigation: Partial<AppNavigationState>}

const noTrackingParams: TrackingParams = Object.freeze({})

/** @public */
export const selectDrawerIsOpen = ({navigation}: NavigationRootState) =>
  navigation.drawerState === DrawerState.OPENED
export const selectReadyToNavigate = ({navigation}: NavigationRootState) =>
  navigation.readyToNavigate ?? false
export const selectTrackingParams = ({navigation}: NavigationRootState) =>
  navigation.trackingParams ?? noTrackingParams

/** @public */
export const selectActiveNotification = ({appNavigation}: AppNavigationRootState) =>
  appNavigation.activeNotification ?? null
export const selectAppHasRunBefore = ({appNavigation}: AppNavigationRootState) =>
  appNavigation.appHasRunBefore ?? false
export const selectLastDeepLink = ({appNavigation}: AppNavigationRootState) =>
  appNavigation.lastDeepLink ?? ''
export const selectLastNotification = ({appNavigation}: AppNavigationRootState) =>
  appNavigation.lastNotification ?? null
export const selectNextRestartDeepLink = ({appNavigation}: AppNavigationRootState) =>
  appNavigation.nextRestartDeepLink ?? ''
export const selectOpenedLinkCount = ({appNavigation}: AppNavigationRootState) =>
  appNavigation.openedLinkCount ?? 0
