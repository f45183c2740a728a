import {LinkingContext, NavigationContainerRefContext} from '@react-navigation/native'
import {use} from 'react'

/**
 * For whoever is asked before they leave a screen, and stays: a browser that went back to a page from
 * before the last reload shows that page's address by then. A phone has no address to mend.
 */
export const useReturnToAddress = () => {
  const {options} = use(LinkingContext)
  const container = use(NavigationContainerRefContext)
  return () => {
    const {history, location} = globalThis
    const state = container?.getRootState()
    const address = state && options?.getPathFromState?.(state)
    if (!address || address === location.pathname + location.search) return
    // Above the other page, so that the way back to it stays open.
    history.pushState(null, '', address)
  }
}
