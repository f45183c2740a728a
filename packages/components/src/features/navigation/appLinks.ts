type LinkListener = (link: string, isReplacing?: boolean) => void

const listeners = new Set<LinkListener>()
/** A pressed notification may be quicker than the first screen. */
let heldLink: string | undefined

/**
 * The app's links to itself. They don't travel through the system: a browser would open them in a
 * new tab, and a phone would take its time. `replace` leaves nothing to go back to.
 */
export const openAppLink = (link: string, {mayWait = false, replace = false} = {}) => {
  if (mayWait && listeners.size === 0) heldLink = link
  for (const listener of listeners) listener(link, replace)
}

export const onAppLink = (listener: LinkListener) => {
  listeners.add(listener)
  const waiting = heldLink
  heldLink = undefined
  if (waiting) listener(waiting)
  return () => void listeners.delete(listener)
}
