/** Keeps white icons readable on any picture. */
export const headerBackdrop = '#0006'
