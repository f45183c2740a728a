import type {ThreadUpdate} from '@/model/chat/chatRecords'
import type {TextKey, TextValues} from '@/translations/textKeys'

type Names = {
  /** The person who reads has done it. */
  isByYou: boolean
  targetUser: string
  user: string
}

export type UpdateText = {
  /** Leads to the album of the event. */
  isAlbum?: boolean
  key: TextKey
  values?: TextValues
}

/** What is told of an update; nothing for one that this version does not know. */
export const findUpdateText = (
  updateType: ThreadUpdate['updateType'],
  {isByYou, targetUser, user}: Names,
): UpdateText | undefined => {
  const byAnother = user !== '' && targetUser !== '' && user !== targetUser
  const values = {targetUser, user}
  const named = (withName: TextKey, without: TextKey): UpdateText =>
    user ? {key: withName, values: {name: user, user}} : {key: without}
  const album = (byYou: TextKey, byOther: TextKey): UpdateText | undefined =>
    isByYou || user ? {isAlbum: true, key: isByYou ? byYou : byOther, values: {user}} : undefined

  switch (updateType) {
    case 'event_updated':
      return named('topics:eventDetailsUpdatedWithName', 'topics:eventDetailsUpdated')
    case 'hero_image_updated':
      return named('topics:changedPhoto', 'topics:topicPhotoUpdated')
    case 'media_album_entries_added_by_many':
      return album('topics:addedMediaAlbumEntriesByYou_many', 'topics:addedMediaAlbumEntries_many')
    case 'media_album_entries_added_by_one':
      return album(
        'topics:addedMediaAlbumEntriesByYou_single',
        'topics:addedMediaAlbumEntries_single',
      )
    case 'member_added':
      return {key: byAnother ? 'topics:addedUser' : 'topics:joinedUser', values}
    case 'member_removed':
      return {key: byAnother ? 'topics:removedUser' : 'topics:leftUser', values}
    case 'notes_updated':
      return named('topics:UserUpdatedNotes', 'topics:notesUpdated')
    case 'title_updated':
      return named('topics:UserUpdatedTitle', 'topics:titleUpdated')
    default:
      return undefined
  }
}
