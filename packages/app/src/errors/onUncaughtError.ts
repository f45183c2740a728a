/** Browser extensions also run scripts in the page, with addresses such as "chrome-extension://…". */
const isOfExtension = (script: string) => script !== '' && !script.startsWith('http')

/** The handler is never removed. */
export const onUncaughtError = (handle: (error: unknown) => void) => {
  globalThis.addEventListener('error', ({error, filename}: ErrorEvent) => {
    // Browsers also fire "error" events without an exception, for harmless warnings.
    if (error && !isOfExtension(filename)) handle(error)
  })
}
