import type {LinkingOptions, ParamListBase} from '@react-navigation/native'
import {randomUuid} from '@/model/device/randomUuid'
import {actionOfState, navigatorRef} from '@/model/navigation/RootNavigation'
import type {ScreenState} from '@/model/navigation/routeState'
import {withPendingScreens} from './pathOfOpenScreen'
import {pathOfState} from './pathOfState'

/** Keeps the browser's URL and history in sync with the open screens. */
export const createLinkingOptions = (
  driver: {openAddress: (path: string) => ScreenState | undefined},
  getCommunityId: () => string,
): LinkingOptions<ParamListBase> | undefined => ({
  getActionFromState: actionOfState,
  getPathFromState: state =>
    pathOfState(withPendingScreens(state), {communityId: getCommunityId()}),
  // LinkDriver has already opened the URL with which the page was loaded.
  getStateFromPath: path => (navigatorRef.isReady() ? driver.openAddress(path) : undefined),
  prefixes: [],
})

/**
 * Opens screens so that the browser's back button returns to the current page. When only a tab or
 * the group changes, React Navigation would replace the current history entry, and going back would
 * leave the app.
 */
export const openWithHistoryEntry = (open: () => void): void => {
  const before = navigatorRef.isReady() ? navigatorRef.getRootState() : undefined
  open()
  const {history, location} = globalThis
  if (!before || !history || navigatorRef.getRootState() === before) return
  const restoreMethods = () => {
    Reflect.deleteProperty(history, 'pushState')
    Reflect.deleteProperty(history, 'replaceState')
  }
  history.pushState = (...entry) => {
    restoreMethods()
    history.pushState(...entry)
  }
  history.replaceState = (data, title, address) => {
    restoreMethods()
    const isSamePage = address === location.pathname + location.search
    if (isSamePage) history.replaceState(data, title, address)
    else history.pushState({...data, id: randomUuid()}, title, address)
  }
}
