/** The handler is never removed. */
export const onUncaughtError = (handle: (error: unknown) => void) => {
  ErrorUtils.setGlobalHandler((error: unknown) => handle(error))
}
