/** In browsers, React Query detects the connection and the focus itself. */
export const setUpQueryManagers = (): (() => void) => () => undefined
