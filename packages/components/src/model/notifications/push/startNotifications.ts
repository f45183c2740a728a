/** Browsers receive pushes only while the page is open. */
export const startNotifications = (): void => undefined
