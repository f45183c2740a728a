import type {FeedbackRecord} from '@/model/content/feedback/FeedbackFirebase'

/** Sorts feedback from new to old, and leaves out entries without an author. */
export const listFeedback = (
  stored: Record<string, FeedbackRecord> | null | undefined,
  communityId: string,
) =>
  Object.entries(stored ?? {})
    .map(([key, feedback]) => ({
      ...feedback,
      communityId: feedback.communityId || communityId,
      key,
    }))
    .filter(({userId}) => userId)
    .sort(({createdAt: one = 0}, {createdAt: other = 0}) => other - one)
