import {createReducer} from '@reduxjs/toolkit'
import {withoutSecrets} from '@/model/analytics/withoutSecrets'
import {AppColdStart} from '@/model/store/appActions'
import {resolveDeepLinkPathname} from './links/deepLinks'
import {SetAppHasRunBefore, SetLastDeepLink, SetNextRestartDeepLink} from './navigationActions'

type NotificationRecord = {data?: {deepLink?: string}}

export type AppNavigationState = {
  activeNotification: NotificationRecord | null
  appHasRunBefore: boolean
  lastDeepLink: string
  lastNotification: NotificationRecord | null
  /**
   * Opened after an update restarts the app, so that the user continues where the last link led.
   */
  nextRestartDeepLink: string
  /** Counts every link, because the same one may be opened again, and some aren't stored. */
  openedLinkCount: number
}

const initialState: AppNavigationState = {
  activeNotification: null,
  appHasRunBefore: false,
  lastDeepLink: '',
  lastNotification: null,
  nextRestartDeepLink: '',
  openedLinkCount: 0,
}

/** Links that sign a user in or out must work only once, so they are not stored. */
const toStorableLink = (link: string) =>
  withoutSecrets(link) === link && resolveDeepLinkPathname(link) !== 'signout' ? link : ''

export const AppNavigationReducer = createReducer(initialState, builder =>
  builder
    .addCase(SetAppHasRunBefore, state => {
      state.appHasRunBefore = true
    })
    .addCase(SetLastDeepLink, (state, {payload}) => {
      state.lastDeepLink = toStorableLink(payload)
      state.lastNotification = null
      state.openedLinkCount += 1
    })
    .addCase(SetNextRestartDeepLink, (state, {payload}) => {
      state.nextRestartDeepLink = toStorableLink(payload)
    })
    .addCase(AppColdStart, ({appHasRunBefore, nextRestartDeepLink}) => ({
      ...initialState,
      appHasRunBefore: appHasRunBefore ?? false,
      nextRestartDeepLink: nextRestartDeepLink ?? '',
    })),
)
