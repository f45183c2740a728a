import * as StoreReview from 'expo-store-review'

export const isAppReviewAvailable = async () => {
  try {
    return await StoreReview.hasAction()
  } catch {
    return false
  }
}

/** Answers whether the phone was asked to show its own review; it may decide not to. */
export const requestAppReview = async () => {
  try {
    if (!(await StoreReview.hasAction())) return false
    await StoreReview.requestReview()
    return true
  } catch {
    return false
  }
}
