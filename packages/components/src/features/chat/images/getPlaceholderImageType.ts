import {ChatSubType, THREAD_TYPE_ANNOUNCEMENT} from '@/model/chat/threadTypes'
import type {PlaceholderType} from './PlaceHolderImage'

const typeBySubType: Readonly<Record<string, PlaceholderType>> = {
  general: 'general',
  introductions: 'introductions',
  social: 'social',
}

/** The icon of a topic without a photo. "unknown" has no icon. */
export const getPlaceholderImageType = (
  threadSubType: string,
  threadType: string,
): PlaceholderType => {
  if (threadSubType === ChatSubType.PRIVATE) return 'private'
  if (threadType === THREAD_TYPE_ANNOUNCEMENT) return 'announcement'
  return typeBySubType[threadSubType] ?? 'unknown'
}
