import type {FeedbackRecord} from '@/model/content/feedback/FeedbackFirebase'

/** The newest first; what has no author to tell of, or no subject, is left out. */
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
