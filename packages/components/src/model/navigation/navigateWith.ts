/** What changes with the running navigation, such as the active group. */
let change: (() => void) | undefined

const applyChange = () => {
  const apply = change
  change = undefined
  apply?.()
}

/**
 * Opens screens, and changes something with them, such as the active group. If a form asks before it closes,
 * neither happens until the user leaves it.
 */
export const navigateWith = (next: typeof change, navigate: () => void) => {
  change = next
  navigate()
  applyChange()
}

/** Like `navigateWith`, for a navigation that React Navigation starts right after this call. */
export const changeWithNextNavigation = (next: () => void) => {
  change = next
  queueMicrotask(applyChange)
}

/** For a form that prevents the running navigation. The returned function navigates after all. */
export const postponeNavigation = (navigate: () => void) => {
  const postponed = change
  change = undefined
  return () => navigateWith(postponed, navigate)
}

let isAutomatic = false

/** For a navigation that nobody pressed. Forms that it closes don't ask. */
export const navigateWithoutAsking = (navigate: () => void) => {
  isAutomatic = true
  try {
    navigate()
  } finally {
    isAutomatic = false
  }
}

export const isNavigatingWithoutAsking = () => isAutomatic
