import {isSeen} from './isSeen'

/** What can take the focus without being a control: rows, steps, windows and screens. */
const listPlaces = (control: Element) => {
  const places: HTMLElement[] = []
  for (let around = control.parentElement; around; around = around.parentElement) {
    if (around.getAttribute('tabindex') === '-1') places.push(around)
  }
  return places
}

/** A control that disappears leaves the keyboard's focus to what stands around it. */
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
    // What replaces it, or had the focus before a window, comes first.
    setTimeout(() => {
      if (document.activeElement === document.body) {
        places.find(isSeen)?.focus({preventScroll: true})
      }
    })
  })
  observer.observe(document.body, {childList: true, subtree: true})
}
