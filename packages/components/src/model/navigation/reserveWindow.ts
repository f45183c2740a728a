/**
 * A window outside the app for an address that is still being asked for. Browsers let a page open one
 * only for a few seconds after a press, so it opens at once and waits.
 */
export const reserveWindow = (): {close: () => void; show: (address: string) => void} => {
  const page = window.open('about:blank', '_blank')
  return {
    close: () => page?.close(),
    show: address => {
      if (!page) {
        window.open(address, '_blank', 'noopener')
        return
      }
      // What is shown there has no business in the app.
      page.opener = null
      page.location.replace(address)
    },
  }
}
