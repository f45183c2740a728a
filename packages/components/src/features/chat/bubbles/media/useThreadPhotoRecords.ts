import {useContext} from 'react'
import {useSelector} from 'react-redux'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {ThreadTypeUtils} from '@/model/chat/threadTypes'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {
  AllCommunityPhotosSelector,
  AllPrivateChatPhotosSelector,
  type PhotosRootState,
} from '@/model/media/photosSelectors'

/** Photo records by photo id. Includes those of the conversation, and in a group all others of the group. */
export const useThreadPhotoRecords = () => {
  const {communityId, threadId, threadType} = useContext(ChatScreenContext)
  return useSelector((state: PhotosRootState): Record<string, MediaRecord> | undefined =>
    ThreadTypeUtils.IsPrivate(threadType)
      ? AllPrivateChatPhotosSelector(state)[threadId]
      : AllCommunityPhotosSelector(state)[communityId],
  )
}
