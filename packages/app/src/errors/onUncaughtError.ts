/** The handler stays for the life of the app. */
export const onUncaughtError = (handle: (error: unknown) => void) => {
  globalThis.addEventListener('error', ({error}: ErrorEvent) => {
    // Browsers also report harmless notes of the page here, without an exception.
    if (error) handle(error)
  })
}
