/** Milliseconds after which whoever has pressed must have seen what the press did. */
export const lookTime = 1000
