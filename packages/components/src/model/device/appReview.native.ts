import * as StoreReview from 'expo-store-review'

export const isAppReviewAvailable = async () => {
  try {
    return await StoreReview.hasAction()
  } catch {
    return false
  }
}

/** Returns whether the system was asked to show its review dialog. It may decide not to. */
export const requestAppReview = async () => {
  try {
    if (!(await StoreReview.hasAction())) return false
    await StoreReview.requestReview()
    return true
  } catch {
    return false
  }
}
