/** A browser tells queries by itself of its connection, and of people who come back. */
export const setUpQueryManagers = (): (() => void) => () => undefined
