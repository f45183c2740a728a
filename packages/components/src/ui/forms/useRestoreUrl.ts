import {LinkingContext, NavigationContainerRefContext} from '@react-navigation/native'
import {use} from 'react'

/**
 * Restores the URL after the user has chosen to stay on a screen. The browser has already changed it if the
 * user went back to a page from before the last reload. Does nothing on iOS and Android.
 */
export const useRestoreUrl = () => {
  const {options} = use(LinkingContext)
  const container = use(NavigationContainerRefContext)
  return () => {
    const {history, location} = globalThis
    const state = container?.getRootState()
    const address = state && options?.getPathFromState?.(state)
    if (!address || address === location.pathname + location.search) return
    // Pushed rather than replaced, so that the user can still go back to the other page.
    history.pushState(null, '', address)
  }
}
