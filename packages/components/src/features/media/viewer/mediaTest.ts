import type {MediaRecord} from '@/model/media/mediaRecords'

/** Whether something may be done: with all media, or with each by itself. */
export type MediaTest = boolean | ((media: MediaRecord) => boolean)

export const passes = (test: MediaTest | undefined, media: MediaRecord | undefined) =>
  media !== undefined && (typeof test === 'function' ? test(media) : test === true)
