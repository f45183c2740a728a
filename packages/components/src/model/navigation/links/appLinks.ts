export type LinkOptions = {
  /** The browser's back button returns to the page that is open now, whatever the link opens. */
  above?: boolean
  /** Runs when the link opens, instead of activating its group: if a form asks first, when the user leaves it. */
  onOpen?: () => void
  /** Replaces the current page: there is nothing to go back to. */
  replace?: boolean
}
type LinkListener = (link: string, options?: LinkOptions) => void

const listeners = new Set<LinkListener>()
/** A notification that launches the app may be handled before the first screen subscribes. */
let pendingLink: string | undefined

/**
 * Opens a link inside the app. `Linking.openURL` would open a new tab in browsers, and is slow on
 * phones.
 * `waitForListener` keeps the link until the app can open it.
 */
export const openAppLink = (
  link: string,
  {waitForListener = false, ...options}: LinkOptions & {waitForListener?: boolean} = {},
) => {
  if (waitForListener && listeners.size === 0) pendingLink = link
  for (const listener of listeners) listener(link, options)
}

export const onAppLink = (listener: LinkListener) => {
  listeners.add(listener)
  const link = pendingLink
  pendingLink = undefined
  if (link) listener(link)
  return () => void listeners.delete(listener)
}
