/** A browser has no store to review the app in. */
export const isAppReviewAvailable = async () => false

/** Answers whether the phone was asked to show its own review. */
export const requestAppReview = async () => false
