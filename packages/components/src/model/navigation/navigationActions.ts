import {createAction} from '@reduxjs/toolkit'

export const NavigationActions = {
  CloseDrawer: createAction('navigation/CloseDrawer'),
  /** A link opened a screen; the URL may carry marketing parameters. */
  LocationChanged: createAction<{location: string; referer?: string}>('navigation/LocationChanged'),
  OpenDrawer: createAction('navigation/OpenDrawer'),
}

export const SetAppHasRunBefore = createAction('appNavigation/SetAppHasRunBefore')
export const SetLastDeepLink = createAction<string>('appNavigation/SetLastDeepLink')
export const SetNextRestartDeepLink = createAction<string>('appNavigation/SetNextRestartDeepLink')
