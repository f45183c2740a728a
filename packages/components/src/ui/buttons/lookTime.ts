/**
 * Milliseconds after which whoever has pressed must have seen what the press did: somebody who saw
 * nothing presses again after a second.
 */
export const lookTime = 1200
