/** Only phones have an app store for reviews. */
export const isAppReviewAvailable = async () => false

export const requestAppReview = async () => false
