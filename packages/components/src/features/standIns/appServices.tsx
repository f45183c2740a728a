/**
 * Services around the whole app whose areas are not built yet: nothing reads them so far. Each
 * provider gives way to its area's own.
 */

/** Waits for the group content area. */
export const GroupFeedbackModal = () => null
