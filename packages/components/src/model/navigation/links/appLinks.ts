export type LinkOptions = {
  /** A browser's back leads to the page that is open now, whatever the link opens. */
  above?: boolean
  /** Nothing is left to go back to. */
  replace?: boolean
}
type LinkListener = (link: string, options?: LinkOptions) => void

const listeners = new Set<LinkListener>()
/** A pressed notification may be quicker than the first screen. */
let heldLink: string | undefined

/**
 * The app's links to itself. They don't travel through the system: a browser would open them in a
 * new tab, and a phone would take its time.
 */
export const openAppLink = (
  link: string,
  {mayWait = false, ...options}: LinkOptions & {mayWait?: boolean} = {},
) => {
  if (mayWait && listeners.size === 0) heldLink = link
  for (const listener of listeners) listener(link, options)
}

export const onAppLink = (listener: LinkListener) => {
  listeners.add(listener)
  const waiting = heldLink
  heldLink = undefined
  if (waiting) listener(waiting)
  return () => void listeners.delete(listener)
}
