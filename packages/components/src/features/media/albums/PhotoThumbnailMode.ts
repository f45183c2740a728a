/** What pressing a photo in an album does. */
export const PhotoThumbnailMode = {ADD: 2, CHOOSE_ONE: 4, REMOVE: 3, UNKNOWN: 0, VIEW: 1} as const
export type PhotoThumbnailMode = (typeof PhotoThumbnailMode)[keyof typeof PhotoThumbnailMode]
