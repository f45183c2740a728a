/**
 * What the group's home hosts for areas that are not built yet. Each shows itself only when it has
 * something to say, so until its area lands there is nothing to see.
 */
const nothingToSay = () => null

/** Waits for the notifications area. */
export const InAppNotification = nothingToSay
