import type {MessageRecord, PollRecord} from '@/model/chat/chatRecords'
import {THREAD_TYPE_ANNOUNCEMENT, ThreadTypeUtils} from '@/model/chat/threadTypes'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {MediaUtils} from '@/model/media/MediaUtils'

type Selected = {message?: MessageRecord; poll?: PollRecord}
type Viewer = {isAdmin: boolean; threadType: string; userHasJoined: boolean; userId: string}

const hasPicture = ({image, media}: MessageRecord) => Boolean(image || media)

/** What the user may do with the selected message or poll. */
export const listActions = (
  {message, poll}: Selected,
  {isAdmin, threadType, userHasJoined, userId}: Viewer,
) => {
  const isPrivate = ThreadTypeUtils.IsPrivate(threadType)
  const isOwner = (message ? message.ownerId : poll?.createdBy) === userId
  const canWrite = isPrivate || (userHasJoined && threadType !== THREAD_TYPE_ANNOUNCEMENT)
  return {
    canCopy: message !== undefined && !hasPicture(message),
    canDelete: isOwner || (isAdmin && !isPrivate),
    canReply: message !== undefined && canWrite,
    canSave: message !== undefined && hasPicture(message),
  }
}

/**
 * The file to download: the pressed photo, or the message's first. `image` is the last choice, because it may
 * be a placeholder for old versions of the app.
 */
export const findFileToSave = (
  {contentType = '', image = ''}: MessageRecord,
  media: readonly MediaRecord[],
  mediaId: string,
) => {
  const picture = media.find(({photoId}) => photoId === mediaId) ?? media[0]
  return picture
    ? {
        contentType: MediaUtils.GetContentType(picture),
        downloadUrl: MediaUtils.GetDownloadUrl(picture),
      }
    : {contentType, downloadUrl: image}
}
