let region: HTMLElement | undefined

/** Screen readers miss a region that comes together with its text: this one is there from the start. */
export const startAnnouncements = () => {
  region = document.createElement('div')
  region.ariaLive = 'polite'
  // Out of the page's flow: its text would make the page taller than the window.
  Object.assign(region.style, {
    bottom: '0',
    clipPath: 'inset(50%)',
    height: '1px',
    overflow: 'hidden',
    position: 'fixed',
  })
  document.body.append(region)
}

/** Reads a text aloud, also when it is the same as before. The answer takes it back. */
export const announce = (message: string) => {
  if (!region) return () => undefined
  const line = document.createElement('p')
  line.textContent = message
  region.replaceChildren(line)
  return () => line.remove()
}

export const announceUnseen = (message: string) => void announce(message)
