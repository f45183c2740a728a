import {randomUuid} from '@/model/analytics/randomUuid'
import {navigatorRef} from '@/model/navigation/RootNavigation'
import {closeNewestCover, onCover} from '@/ui/overlays/useCloseOnBack'
import {pathOfState} from './pathOfState'

/**
 * Has the browser's back button close what lies over the page before it leads away from there. A page
 * that was opened by its address gets an entry below its own, or back would leave the app at once.
 */
export const closeBeforeLeaving = (getCommunityId: () => string): (() => void) => {
  const {history, location} = globalThis
  if (!history?.replaceState) return () => undefined
  // The screens' own listener keeps the id.
  const firstId: string = history.state?.id ?? randomUuid()
  history.replaceState({...history.state, id: firstId}, '')
  let hasFloor = false
  let isReturning = false

  const layFloor = () => {
    if (hasFloor || history.state?.id !== firstId || history.state.isSpare) return
    history.replaceState({id: firstId, isFloor: true}, '')
    history.pushState({id: firstId}, '')
    hasFloor = true
  }
  const isOpenPage = () => {
    const state = navigatorRef.isReady() ? navigatorRef.getRootState() : undefined
    const path = state && pathOfState(state, {communityId: getCommunityId()})
    return !path || path === location.pathname + location.search
  }
  const answerBack = (event: PopStateEvent) => {
    const isFloor = history.state?.isFloor === true
    const hasReturned = isReturning && !isFloor && isOpenPage()
    // Where the app itself has gone back, the address only follows.
    isReturning = (isFloor || !isOpenPage()) && closeNewestCover()
    if (isReturning || hasReturned || isFloor) event.stopImmediatePropagation()
    if (isReturning) history.forward()
    else if (isFloor) {
      hasFloor = false
      history.back()
    }
  }
  const stopLaying = onCover(layFloor)
  // Before the listener of the screens.
  globalThis.addEventListener('popstate', answerBack, {capture: true})
  return () => {
    stopLaying()
    globalThis.removeEventListener('popstate', answerBack, {capture: true})
  }
}
