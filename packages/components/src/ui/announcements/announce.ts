let region: HTMLElement | undefined

/** Screen readers ignore a live region that is added together with its text, so it is created at start-up. */
export const startAnnouncements = () => {
  region = document.createElement('div')
  region.ariaLive = 'polite'
  // Fixed, so that the text doesn't add to the height of the page.
  Object.assign(region.style, {
    bottom: '0',
    clipPath: 'inset(50%)',
    height: '1px',
    overflow: 'hidden',
    position: 'fixed',
  })
  document.body.append(region)
}

/**
 * Reads a text aloud, even if it repeats the previous one. Returns a function that removes it from the live
 * region.
 */
export const announce = (message: string) => {
  if (!region) return () => undefined
  const line = document.createElement('p')
  line.textContent = message
  region.replaceChildren(line)
  return () => line.remove()
}

export const announceOnce = (message: string) => void announce(message)
