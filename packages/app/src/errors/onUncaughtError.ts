/** Browser extensions also run scripts in the page, with addresses such as "chrome-extension://…". */
const isOfExtension = (script: string) => script !== '' && !script.startsWith('http')

/**
 * After a new version was published, a page that is still open may load a script that no longer exists. Hosts
 * answer with index.html, whose first line isn't JavaScript. The import then fails, and its caller handles that.
 */
const isPageInsteadOfScript = (error: unknown, line: number) =>
  error instanceof SyntaxError && line === 1

/** The handler is never removed. */
export const onUncaughtError = (handle: (error: unknown) => void) => {
  globalThis.addEventListener('error', ({error, filename, lineno}: ErrorEvent) => {
    // Browsers also fire "error" events without an exception, for harmless warnings.
    if (!error || isOfExtension(filename) || isPageInsteadOfScript(error, lineno)) return
    handle(error)
  })
}
