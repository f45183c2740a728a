/** Keeps white icons readable on whatever picture lies under them. */
export const headerBackdrop = '#0006'
