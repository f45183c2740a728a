import {RootNavigation} from '@/model/navigation/RootNavigation'
import {hasUnsavedForm, onUnsavedFormChange} from '@/ui/forms/unsavedForms'
import {findNewestCover, onCover} from '@/ui/overlays/useCloseOnBack'
import {trackBrowserHistory} from './browserHistory'

/** With them somebody begins to use a page; a long press ends without a click. */
const firstUses = ['click', 'input', 'pointerup']

/**
 * Has the browser's back button close what lies over the page before it leads away from there. Whatever is
 * below the app's first page would end the script unasked, so that page gets two entries.
 */
export const closeBeforeLeaving = (): (() => void) => {
  const {history} = globalThis
  if (!history) return () => undefined

  // Browsers skip what a page has laid before anybody used it.
  const layFirstFloor = () => {
    if (history.state?.place === undefined) pages.addBaseEntry()
  }
  // A new entry takes away the pages ahead, which those have who come back to the first one: they keep them
  // until something opens or a form there is changed.
  const layMissingFloor = () => {
    if (history.state?.place === 0) pages.addBaseEntry()
  }

  const pages = trackBrowserHistory((event, left, place) => {
    const steps = left.place - place
    const isSamePage = left.state?.id === history.state?.id && !left.state?.isSpare
    const isAsked = isSamePage && steps > 0 && hasUnsavedForm()
    const answer = findNewestCover() ?? (isAsked ? RootNavigation.goBack : undefined)
    // Firefox skips the page above the floor when the first press there has led on.
    const isBelowPage = place === 0 && steps > 1
    if (!answer && !isSamePage && !isBelowPage) return
    event.stopImmediatePropagation()
    if (answer) {
      // Once back there: a question that closes looks whether its page's address is the shown one.
      pages.goSilently(steps, answer)
      return
    }
    if (isBelowPage) {
      history.go(1)
      return
    }
    // What is open stays so where there is nothing further on; the screen may have changed since.
    history.replaceState(history.state, '', left.address)
    history.go(-Math.sign(steps))
  })
  const stopLaying = [
    onCover(layMissingFloor),
    onUnsavedFormChange(() => {
      if (hasUnsavedForm()) layMissingFloor()
    }),
  ]
  for (const use of firstUses) globalThis.addEventListener(use, layFirstFloor, {capture: true})
  return () => {
    for (const use of firstUses) globalThis.removeEventListener(use, layFirstFloor, {capture: true})
    stopLaying.forEach(stop => stop())
    pages.stop()
  }
}
