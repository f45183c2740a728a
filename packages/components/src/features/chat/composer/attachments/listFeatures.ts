import {
  THREAD_TYPE_ANNOUNCEMENT,
  THREAD_TYPE_DIRECT,
  THREAD_TYPE_SUPPORT,
} from '@/model/chat/threadTypes'

export type ChatFeature = 'camera' | 'gallery' | 'gif' | 'more' | 'polls'

/** The attachment buttons for a type of conversation. "more" opens a menu with the camera and GIFs. */
export const listFeatures = ({
  hasGifs,
  isAdmin,
  threadType,
}: {
  hasGifs: boolean
  isAdmin: boolean
  threadType: string
}): readonly ChatFeature[] => {
  if (threadType === THREAD_TYPE_ANNOUNCEMENT) return isAdmin ? ['polls'] : []
  if (threadType === THREAD_TYPE_DIRECT || threadType === THREAD_TYPE_SUPPORT) {
    return hasGifs ? ['gif', 'camera', 'gallery'] : ['camera', 'gallery']
  }
  return hasGifs ? ['more', 'gallery', 'polls'] : ['camera', 'gallery', 'polls']
}
