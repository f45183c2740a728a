/** A browser shows nothing once its page is gone. */
export const startNotifications = (): void => undefined
