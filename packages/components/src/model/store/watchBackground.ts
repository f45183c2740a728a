/** Calls back whenever the page may be closed without further notice. */
export const watchBackground = (callback: () => void): void => {
  if (typeof document === 'undefined') return
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'hidden') callback()
  })
  window.addEventListener('pagehide', callback)
}
