import {isSeen} from './isVisible'

/** Ancestors that can be focused by script: rows, steps, dialogs and screens. */
const listPlaces = (control: Element) => {
  const places: HTMLElement[] = []
  for (let around = control.parentElement; around; around = around.parentElement) {
    if (around.getAttribute('tabindex') === '-1') places.push(around)
  }
  return places
}

/** When the focused control is removed from the page, moves the focus to its closest focusable ancestor. */
export const keepFocusInPlace = () => {
  let control: Element | null = null
  let places: HTMLElement[] = []
  document.addEventListener('focusin', ({target}) => {
    control = target instanceof Element ? target : null
    places = control ? listPlaces(control) : []
  })
  const observer = new MutationObserver(() => {
    if (!control || control.isConnected) return
    control = null
    // Deferred: a replacement of the control, or a closing dialog, may set the focus first.
    setTimeout(() => {
      if (document.activeElement === document.body) {
        places.find(isSeen)?.focus({preventScroll: true})
      }
    })
  })
  observer.observe(document.body, {childList: true, subtree: true})
}
