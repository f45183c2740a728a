import {isVisible} from './isVisible'

/** Open overlays, topmost last. Only the topmost traps the focus. */
const openFrames: HTMLElement[] = []

/**
 * An overlay can open below another one, such as a dialog of the screen below a modal. Overlays in hidden
 * screens don't count: the drawer, which precedes the screens in the document, would open below them.
 */
const addFrame = (frame: HTMLElement) => {
  const isAbove = (other: HTMLElement) =>
    isVisible(other) &&
    Boolean(frame.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING)
  const above = openFrames.findIndex(isAbove)
  openFrames.splice(above < 0 ? openFrames.length : above, 0, frame)
}

/** Makes lower overlays inert, except those that contain the topmost one. */
const updateInertOverlays = () => {
  const topmost = openFrames.at(-1)
  for (const frame of openFrames) {
    const dialog = findDialog(frame)
    dialog.inert = topmost !== undefined && !dialog.contains(topmost)
  }
}

const reachableSelector = 'a[href], button, input, select, textarea, [tabindex]'

/** Elements that the Tab key reaches. */
export const findReachable = (frame: HTMLElement) =>
  [...frame.querySelectorAll<HTMLElement>(reachableSelector)].filter(
    element =>
      element.tabIndex >= 0 &&
      !element.hasAttribute('disabled') &&
      !element.closest('[inert]') &&
      element.getClientRects().length > 0,
  )

const cycleFocus = (frame: HTMLElement, event: KeyboardEvent) => {
  const reachable = findReachable(frame)
  const [first, last] = [reachable[0], reachable.at(-1)]
  const current = document.activeElement
  const isInside = frame.contains(current) && current !== frame
  const edge = event.shiftKey ? first : last
  if (isInside && current !== edge) return
  event.preventDefault()
  const target = event.shiftKey ? last : first
  ;(target ?? frame).focus()
}

// Keeps the keyup event from closing the next layer, after the keydown event has closed the top one.
const ignoreKeyUp = () => {
  const handleKeyUp = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return
    event.stopPropagation()
    window.removeEventListener('keyup', handleKeyUp, true)
  }
  window.addEventListener('keyup', handleKeyUp, true)
}

/** Layers that Escape can close, newest last. */
const escapableLayers: object[] = []

/** Calls `onEscape` when Escape is pressed and no newer layer handles it. */
export const addEscapeHandler = (onEscape: () => void) => {
  const layer = {}
  escapableLayers.push(layer)
  const handleKey = (event: KeyboardEvent) => {
    // While composing text, Escape belongs to the input method.
    if (event.key !== 'Escape' || event.isComposing || escapableLayers.at(-1) !== layer) return
    event.stopPropagation()
    ignoreKeyUp()
    onEscape()
  }
  window.addEventListener('keydown', handleKey, true)
  return () => {
    window.removeEventListener('keydown', handleKey, true)
    escapableLayers.splice(escapableLayers.indexOf(layer), 1)
  }
}

/** The element that had the focus before each overlay opened. */
const openers = new WeakMap<Element, Element>()

export const rememberOpener = (opened: Element, opener: Element) => void openers.set(opened, opener)

/** Also works for elements that have been removed from the page. */
const findOpener = (element: Element) => {
  for (let around: Element | null = element; around; around = around.parentElement) {
    const opener = openers.get(around)
    if (opener) return opener
  }
  return undefined
}

/** The dialog that contains the frame, or the frame itself. */
export const findDialog = (frame: HTMLElement) =>
  frame.closest<HTMLElement>('[aria-modal]') ?? frame

/**
 * Lists the elements that can get the focus back, in order of preference: the one that opened the overlay,
 * then the one that opened the overlay around that, and so on.
 */
const listOpeners = (first: Element | null) => {
  const found: Element[] = []
  let opener: Element | null | undefined = first
  while (opener && !found.includes(opener)) {
    found.push(opener)
    opener = findOpener(opener)
  }
  return found
}

/** Keeps keyboard focus inside an open overlay and restores the previous focus when it closes. */
export const trapFocus = (
  frame: HTMLElement,
  focusedOnMount: Element | null,
  onEscape: () => void,
) => {
  const focusedNow = document.activeElement
  // If another overlay is closing at the same time, it has already released the focus.
  const hasFocusMoved = focusedNow === document.body || frame.contains(focusedNow)
  const focusedBefore = hasFocusMoved ? focusedOnMount : focusedNow
  if (focusedBefore) rememberOpener(findDialog(frame), focusedBefore)
  addFrame(frame)
  // Deferred, so that a React Native Web Modal can first record the element that had the focus.
  const focusTimer = setTimeout(() => {
    const isTopmost = openFrames.at(-1) === frame
    if (isTopmost && !frame.contains(document.activeElement)) frame.focus({preventScroll: true})
    updateInertOverlays()
  })

  const handleKey = (event: KeyboardEvent) => {
    if (event.key === 'Tab' && openFrames.at(-1) === frame) cycleFocus(frame, event)
  }
  window.addEventListener('keydown', handleKey, true)
  const removeEscapeHandler = addEscapeHandler(onEscape)

  const restoreFocus = () => {
    // Deferred: a Modal that has just closed still reclaims the focus.
    setTimeout(() => {
      const {activeElement} = document
      const isFocusLeft = activeElement === document.body || frame.contains(activeElement)
      if (!isFocusLeft) return
      // The element that opened the overlay may have been removed with its screen.
      const targets = [...listOpeners(focusedBefore), ...document.querySelectorAll('main')]
      targets.find(isVisible)?.focus({preventScroll: true})
    })
  }
  const stop = () => {
    window.removeEventListener('keydown', handleKey, true)
    removeEscapeHandler()
    clearTimeout(focusTimer)
    openFrames.splice(openFrames.indexOf(frame), 1)
    findDialog(frame).inert = false
    updateInertOverlays()
    restoreFocus()
  }
  return {restoreFocus, stop}
}
