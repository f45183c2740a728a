import {createAction} from '@reduxjs/toolkit'

export const NavigationActions = {
  CloseDrawer: createAction('navigation/CloseDrawer'),
  /** Some screen was opened by a link; carries the marketing parameters that came with it. */
  LocationChanged: createAction<{location: string; referer?: string}>('navigation/LocationChanged'),
  OpenDrawer: createAction('navigation/OpenDrawer'),
}

export const SetAppHasRunBefore = createAction('appNavigation/SetAppHasRunBefore')
export const SetLastDeepLink = createAction<string>('appNavigation/SetLastDeepLink')
export const SetNextRestartDeepLink = createAction<string>('appNavigation/SetNextRestartDeepLink')
