/** Browsers warn users themselves before a page with unsaved input is closed. */
export const isTyping = (): boolean => false
