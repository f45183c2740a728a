/** Waits for the notifications area, whose library also sets the number on the app's icon. */
export const clearAppIconBadge = () => undefined
