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
  /** An update restarts the app; the person goes on where the last link led. */
  nextRestartDeepLink: string
}

const initialState: AppNavigationState = {
  activeNotification: null,
  appHasRunBefore: false,
  lastDeepLink: '',
  lastNotification: null,
  nextRestartDeepLink: '',
}

/** What signs a person in or out is opened once; it is neither stored nor opened again. */
const keepable = (link: string) =>
  withoutSecrets(link) === link && resolveDeepLinkPathname(link) !== 'signout' ? link : ''

export const AppNavigationReducer = createReducer(initialState, builder =>
  builder
    .addCase(SetAppHasRunBefore, state => {
      state.appHasRunBefore = true
    })
    .addCase(SetLastDeepLink, (state, {payload}) => {
      state.lastDeepLink = keepable(payload)
      state.lastNotification = null
    })
    .addCase(SetNextRestartDeepLink, (state, {payload}) => {
      state.nextRestartDeepLink = keepable(payload)
    })
    .addCase(AppColdStart, ({appHasRunBefore, nextRestartDeepLink}) => ({
      ...initialState,
      appHasRunBefore: appHasRunBefore ?? false,
      nextRestartDeepLink: nextRestartDeepLink ?? '',
    })),
)
