/** A phone tells whatever is open of its back button. */
export const closeBeforeLeaving = (_getCommunityId: () => string) => (): void => undefined
