/** The handler is never removed. */
export const onUncaughtError = (handle: (error: unknown) => void) => {
  globalThis.addEventListener('error', ({error}: ErrorEvent) => {
    // Browsers also fire "error" events without an exception, for harmless warnings.
    if (error) handle(error)
  })
}
