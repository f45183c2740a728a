import {isVisible} from './isVisible'

/** Ancestors that can be focused by script: rows, steps, dialogs and screens. */
const listFocusableAncestors = (control: Element) => {
  const ancestors: HTMLElement[] = []
  for (let around = control.parentElement; around; around = around.parentElement) {
    if (around.getAttribute('tabindex') === '-1') ancestors.push(around)
  }
  return ancestors
}

/** When the focused control is removed from the page, moves the focus to its closest focusable ancestor. */
export const restoreLostFocus = () => {
  let control: Element | null = null
  let ancestors: HTMLElement[] = []
  document.addEventListener('focusin', ({target}) => {
    control = target instanceof Element ? target : null
    ancestors = control ? listFocusableAncestors(control) : []
  })
  const observer = new MutationObserver(() => {
    if (!control || control.isConnected) return
    control = null
    // Deferred: a replacement of the control, or a closing dialog, may set the focus first.
    setTimeout(() => {
      if (document.activeElement === document.body) {
        ancestors.find(isVisible)?.focus({preventScroll: true})
      }
    })
  })
  observer.observe(document.body, {childList: true, subtree: true})
}
