/** On phones, each screen or overlay handles the back button itself. */
export const handleBrowserBack = (): (() => void) => () => undefined
