import {isSeen} from './isSeen'

/** Open overlays, the newest last: only that one keeps the keyboard inside. */
const openFrames: HTMLElement[] = []

/** What lies under the newest overlay is neither heard nor reached, unless that stands inside it. */
const coverOlderOverlays = () => {
  const newest = openFrames.at(-1)
  for (const frame of openFrames) {
    const dialog = dialogAround(frame)
    dialog.inert = newest !== undefined && !dialog.contains(newest)
  }
}

const reachableSelector = 'a[href], button, input, select, textarea, [tabindex]'

/** Where the Tab key stops. */
export const findReachable = (frame: HTMLElement) =>
  [...frame.querySelectorAll<HTMLElement>(reachableSelector)].filter(
    element =>
      element.tabIndex >= 0 &&
      !element.hasAttribute('disabled') &&
      !element.closest('[inert]') &&
      element.getClientRects().length > 0,
  )

const moveInside = (frame: HTMLElement, event: KeyboardEvent) => {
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

// The key's release must not close what lies under the overlay that its press has closed.
const swallowRelease = () => {
  const swallow = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return
    event.stopPropagation()
    window.removeEventListener('keyup', swallow, true)
  }
  window.addEventListener('keyup', swallow, true)
}

/** Whatever Escape closes, the newest last. */
const escapableLayers: object[] = []

/** The newest layer hears of Escape, and nothing under it does. */
export const answerEscape = (onEscape: () => void) => {
  const layer = {}
  escapableLayers.push(layer)
  const handleKey = (event: KeyboardEvent) => {
    // An input method uses Escape to drop what is being composed.
    if (event.key !== 'Escape' || event.isComposing || escapableLayers.at(-1) !== layer) return
    event.stopPropagation()
    swallowRelease()
    onEscape()
  }
  window.addEventListener('keydown', handleKey, true)
  return () => {
    window.removeEventListener('keydown', handleKey, true)
    escapableLayers.splice(escapableLayers.indexOf(layer), 1)
  }
}

/** What had the focus before each overlay, for as long as something remembers the overlay. */
const openers = new WeakMap<Element, Element>()

export const rememberOpener = (opened: Element, opener: Element) => void openers.set(opened, opener)

/** Found also inside what has been taken off the page. */
const openerOfSurroundings = (element: Element) => {
  for (let around: Element | null = element; around; around = around.parentElement) {
    const opener = openers.get(around)
    if (opener) return opener
  }
  return undefined
}

/** The frame of an overlay, or the window that it fills. */
export const dialogAround = (frame: HTMLElement) =>
  frame.closest<HTMLElement>('[aria-modal]') ?? frame

/** An overlay that gave way to the next one is gone: what opened it comes next, and so on. */
const listOpeners = (first: Element | null) => {
  const found: Element[] = []
  let opener: Element | null | undefined = first
  while (opener && !found.includes(opener)) {
    found.push(opener)
    opener = openerOfSurroundings(opener)
  }
  return found
}

/** Keeps the keyboard inside an open overlay and hands the focus back when it closes. */
export const encloseFocus = (
  frame: HTMLElement,
  focusedAtFirst: Element | null,
  onEscape: () => void,
) => {
  const focusedNow = document.activeElement
  // An overlay that closes while this one opens has already let go of the focus.
  const isMoved = focusedNow === document.body || frame.contains(focusedNow)
  const focusedBefore = isMoved ? focusedAtFirst : focusedNow
  if (focusedBefore) rememberOpener(dialogAround(frame), focusedBefore)
  openFrames.push(frame)
  // A moment later, so that a window above all others can note for itself where the focus was.
  const entering = setTimeout(() => {
    if (!frame.contains(document.activeElement)) frame.focus({preventScroll: true})
    coverOlderOverlays()
  })

  const handleKey = (event: KeyboardEvent) => {
    if (event.key === 'Tab' && openFrames.at(-1) === frame) moveInside(frame, event)
  }
  window.addEventListener('keydown', handleKey, true)
  const ignoreEscape = answerEscape(onEscape)

  const handBack = () => {
    // A window that has just gone still pulls the focus back; a moment later it has let go.
    setTimeout(() => {
      const {activeElement} = document
      const isFocusLeft = activeElement === document.body || frame.contains(activeElement)
      if (!isFocusLeft) return
      // What opened the overlay may have gone with its screen.
      const targets = [...listOpeners(focusedBefore), ...document.querySelectorAll('main')]
      targets.find(isSeen)?.focus({preventScroll: true})
    })
  }
  const stop = () => {
    window.removeEventListener('keydown', handleKey, true)
    ignoreEscape()
    clearTimeout(entering)
    openFrames.splice(openFrames.indexOf(frame), 1)
    dialogAround(frame).inert = false
    coverOlderOverlays()
    handBack()
  }
  return {handBack, stop}
}
