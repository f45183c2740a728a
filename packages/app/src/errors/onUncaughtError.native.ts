/** The handler stays for the life of the app. */
export const onUncaughtError = (handle: (error: unknown) => void) => {
  ErrorUtils.setGlobalHandler((error: unknown) => handle(error))
}
