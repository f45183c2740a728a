type LinkListener = (link: string) => void

const listeners = new Set<LinkListener>()

/**
 * The app's links to itself. They don't travel through the system: a browser would open them in a
 * new tab, and a phone would take its time.
 */
export const openAppLink = (link: string) => {
  for (const listener of listeners) listener(link)
}

export const onAppLink = (listener: LinkListener) => {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
