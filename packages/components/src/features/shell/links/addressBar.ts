import type {LinkingOptions, ParamListBase} from '@react-navigation/native'
import {actionOfState, navigatorRef} from '@/model/navigation/RootNavigation'
import type {ScreenState} from '@/model/navigation/routeState'
import {withWaitingScreens} from './pathOfOpenScreen'
import {pathOfState} from './pathOfState'

/** Keeps the browser's address and its back and forward buttons in step with the screens. */
export const followAddressBar = (
  driver: {openPath: (path: string) => ScreenState | undefined},
  getCommunityId: () => string,
): LinkingOptions<ParamListBase> | undefined => ({
  getActionFromState: actionOfState,
  getPathFromState: state =>
    pathOfState(withWaitingScreens(state), {communityId: getCommunityId()}),
  // The driver has already opened the address that the page was loaded with.
  getStateFromPath: path => (navigatorRef.isReady() ? driver.openPath(path) : undefined),
  prefixes: [],
})

/**
 * Opens screens so that the browser's back leads from them to the page that is open now. Where tabs or
 * groups only change places, the new address would be written over the old one, and back would leave
 * the app.
 */
export const openAbovePage = (open: () => void): void => {
  const before = navigatorRef.isReady() ? navigatorRef.getRootState() : undefined
  open()
  const {history, location} = globalThis
  if (!before || !history || navigatorRef.getRootState() === before) return
  const giveBack = () => {
    Reflect.deleteProperty(history, 'pushState')
    Reflect.deleteProperty(history, 'replaceState')
  }
  history.pushState = (...entry) => {
    giveBack()
    history.pushState(...entry)
  }
  history.replaceState = (data, title, address) => {
    giveBack()
    const isSamePage = address === location.pathname + location.search
    if (isSamePage) history.replaceState(data, title, address)
    else history.pushState(data, title, address)
  }
}
