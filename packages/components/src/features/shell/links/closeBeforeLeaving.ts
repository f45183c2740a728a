import {randomUuid} from '@/model/analytics/randomUuid'
import {RootNavigation} from '@/model/navigation/RootNavigation'
import {hasUnsavedForm} from '@/ui/forms/unsavedForms'
import {closeNewestCover, onCover} from '@/ui/overlays/useCloseOnBack'

/**
 * Has the browser's back button close what lies over the page before it leads away from there. Whatever is
 * below the app's first page would end the script unasked, so that page has two entries.
 */
export const closeBeforeLeaving = (): (() => void) => {
  const {history, location, navigation} = globalThis
  // Older browsers don't tell whether the person moves, or the app.
  if (!navigation) return () => undefined
  const placeNow = () => navigation.currentEntry?.index ?? 0
  /** Where the person was when they pressed back or forward. */
  let left:
    {address: string; place: number; state: {id?: string; isSpare?: boolean} | null} | undefined
  let isReturning = false

  const layFloor = () => {
    if (navigation.entries()[placeNow() - 1]?.sameDocument) return
    // The screens' own listener keeps the id.
    const id = history.state?.id ?? randomUuid()
    history.replaceState({id}, '')
    history.pushState({id}, '')
  }
  const noteWay = ({navigationType, userInitiated}: NavigateEvent) => {
    if (navigationType !== 'traverse') return
    left = userInitiated
      ? {address: location.href, place: placeNow(), state: history.state}
      : undefined
  }
  const askBeforeLeaving = () => {
    if (!hasUnsavedForm()) return false
    RootNavigation.goBack()
    return true
  }
  const answerWay = (event: PopStateEvent) => {
    if (!left) {
      if (isReturning) event.stopImmediatePropagation()
      isReturning = false
      return
    }
    const way = Math.sign(placeNow() - left.place)
    const isSamePage = left.state?.id === history.state?.id && !left.state?.isSpare
    const isStaying = closeNewestCover() || (isSamePage && way < 0 && askBeforeLeaving())
    if (!isStaying && !isSamePage) return
    event.stopImmediatePropagation()
    // What is open stays so where there is nothing further on; the screen may have changed since.
    if (!isStaying) history.replaceState(history.state, '', left.address)
    const steps = isStaying ? left.place - placeNow() : way
    // A question that was closed from here has laid the page's address anew; the screens know it by its id.
    if (steps === 0 && location.href === left.address) history.replaceState(left.state, '')
    isReturning = isStaying && steps !== 0
    // No step at all would load the page again.
    if (steps !== 0) history.go(steps)
  }
  // A new entry takes away the pages ahead, which those have who come back to the app.
  if (!navigation.canGoForward) layFloor()
  const stopLaying = onCover(layFloor)
  navigation.addEventListener('navigate', noteWay)
  // Before the listener of the screens.
  globalThis.addEventListener('popstate', answerWay, {capture: true})
  return () => {
    stopLaying()
    navigation.removeEventListener('navigate', noteWay)
    globalThis.removeEventListener('popstate', answerWay, {capture: true})
  }
}
