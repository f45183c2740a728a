import {runningUploads} from '@/model/media/upload/runningUploads'
import {RootNavigation} from '@/model/navigation/RootNavigation'
import {hasUnsavedChanges, hasUnsavedForm, onUnsavedFormChange} from '@/ui/forms/unsavedForms'
import {findTopOverlay, onOverlayOpen} from '@/ui/overlays/useCloseOnBack'
import {trackBrowserHistory} from './browserHistory'

/** The first interactions with a page. A long press ends without a click. */
const interactionEvents = ['click', 'input', 'pointerup']

/** The browser asks before it reloads or closes a page with unsaved changes or running uploads. */
const confirmUnload = (event: BeforeUnloadEvent) => {
  if (hasUnsavedChanges() || runningUploads.size > 0) event.preventDefault()
}

/**
 * Makes the browser's back button close an open overlay, or ask about unsaved changes, before it
 * leaves the page. Going back from the app's first page would end the app without asking, so that
 * page gets a second history entry below it, the base entry.
 */
export const handleBrowserBack = (): (() => void) => {
  const {history} = globalThis
  if (!history) return () => undefined

  // Browsers skip history entries that were added before the user interacted with the page.
  const addFirstBaseEntry = () => {
    if (history.state?.place === undefined) browserHistory.addBaseEntry()
  }
  // Adding an entry discards the forward history. So after returning to the base entry, the user
  // keeps it until an overlay opens or a form changes.
  const restoreBaseEntry = () => {
    if (history.state?.place === 0) browserHistory.addBaseEntry()
  }

  const browserHistory = trackBrowserHistory((event, left, position) => {
    const steps = left.position - position
    const isSamePage = left.state?.id === history.state?.id && !left.state?.isSpare
    const needsConfirmation = isSamePage && steps > 0 && hasUnsavedForm()
    const backAction = findTopOverlay() ?? (needsConfirmation ? RootNavigation.goBack : undefined)
    // Firefox skips the first page, and goes straight to the base entry, if the first press on that
    // page opened another one.
    const isAtBaseEntry = position === 0 && steps > 1
    if (!backAction && !isSamePage && !isAtBaseEntry) return
    event.stopImmediatePropagation()
    if (backAction) {
      // Runs only after returning to the page: a dialog that closes compares its page's URL with
      // the current one.
      browserHistory.goSilently(steps, backAction)
      return
    }
    if (isAtBaseEntry) {
      history.go(1)
      return
    }
    // Continues in the same direction, because the user can't tell the page's two entries apart. If
    // there is no further entry, the page stays open, so its current URL is restored.
    history.replaceState(history.state, '', left.address)
    history.go(-Math.sign(steps))
  })
  const unsubscribers = [
    onOverlayOpen(restoreBaseEntry),
    onUnsavedFormChange(() => {
      if (hasUnsavedForm()) restoreBaseEntry()
    }),
  ]
  for (const eventName of interactionEvents)
    globalThis.addEventListener(eventName, addFirstBaseEntry, {capture: true})
  globalThis.addEventListener('beforeunload', confirmUnload)
  return () => {
    globalThis.removeEventListener('beforeunload', confirmUnload)
    for (const eventName of interactionEvents)
      globalThis.removeEventListener(eventName, addFirstBaseEntry, {capture: true})
    unsubscribers.forEach(stop => stop())
    browserHistory.stop()
  }
}
