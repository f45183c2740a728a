import type {LinkingOptions, ParamListBase} from '@react-navigation/native'
import {actionOfState, navigatorRef} from '@/model/navigation/RootNavigation'
import type {ScreenState} from '@/model/navigation/routeState'
import {closeNewestCover} from '@/ui/overlays/useCloseOnBack'
import {pathOfState} from './pathOfState'

/** Keeps the browser's address and its back and forward buttons in step with the screens. */
export const followAddressBar = (
  driver: {openPath: (path: string) => ScreenState | undefined},
  getCommunityId: () => string,
): LinkingOptions<ParamListBase> | undefined => ({
  getActionFromState: actionOfState,
  getPathFromState: state => pathOfState(state, {communityId: getCommunityId()}),
  // The driver has already opened the address that the page was loaded with.
  getStateFromPath: path => (navigatorRef.isReady() ? driver.openPath(path) : undefined),
  prefixes: [],
})

/** Has the browser's back button close what lies over the page before it leads away from there. */
export const closeBeforeLeaving = (getCommunityId: () => string): (() => void) => {
  let isReturning = false
  const answerBack = (event: PopStateEvent) => {
    const state = navigatorRef.isReady() ? navigatorRef.getRootState() : undefined
    if (!state) return
    // Where the app itself has gone back, the address only follows.
    const isOpenPage =
      pathOfState(state, {communityId: getCommunityId()}) === location.pathname + location.search
    const isBack = isReturning && isOpenPage
    isReturning = !isOpenPage && closeNewestCover()
    if (isBack || isReturning) event.stopImmediatePropagation()
    if (isReturning) history.forward()
  }
  // Before the listener of the screens.
  globalThis.addEventListener('popstate', answerBack, {capture: true})
  return () => globalThis.removeEventListener('popstate', answerBack, {capture: true})
}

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
