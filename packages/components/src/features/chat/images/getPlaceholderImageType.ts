import {ChatSubType, THREAD_TYPE_ANNOUNCEMENT} from '@/model/chat/threadTypes'
import type {PlaceholderType} from './PlaceHolderImage'

const artOfSubType: Readonly<Record<string, PlaceholderType>> = {
  general: 'general',
  introductions: 'introductions',
  social: 'social',
}

/** The art of a topic that has no picture of its own; "unknown" has none either. */
export const getPlaceholderImageType = (
  threadSubType: string,
  threadType: string,
): PlaceholderType => {
  if (threadSubType === ChatSubType.PRIVATE) return 'private'
  if (threadType === THREAD_TYPE_ANNOUNCEMENT) return 'announcement'
  return artOfSubType[threadSubType] ?? 'unknown'
}
