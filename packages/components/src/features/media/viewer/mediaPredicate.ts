import type {MediaRecord} from '@/model/media/mediaRecords'

/** Whether something may be done: with all media, or with each by itself. */
export type MediaPredicate = boolean | ((media: MediaRecord) => boolean)

export const isEnabledFor = (test: MediaPredicate | undefined, media: MediaRecord | undefined) =>
  media !== undefined && (typeof test === 'function' ? test(media) : test === true)
