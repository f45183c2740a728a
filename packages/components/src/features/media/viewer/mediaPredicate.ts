import type {MediaRecord} from '@/model/media/mediaRecords'

/** Enables an action for all media, or for each one separately. */
export type MediaPredicate = boolean | ((media: MediaRecord) => boolean)

export const isEnabledFor = (
  predicate: MediaPredicate | undefined,
  media: MediaRecord | undefined,
) =>
  media !== undefined && (typeof predicate === 'function' ? predicate(media) : predicate === true)
