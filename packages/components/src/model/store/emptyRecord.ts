/**
 * Shared by all selectors without a record: a new object each time would re-render every
 * subscriber.
 */
export const emptyRecord: Readonly<Record<string, never>> = Object.freeze({})
