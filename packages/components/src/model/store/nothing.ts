/** One for all selectors that find no record: a new object each time would draw every reader again. */
export const nothing: Readonly<Record<string, never>> = Object.freeze({})
