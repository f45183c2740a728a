import type {ThreadUpdate} from '@/model/chat/chatRecords'
import type {TextKey, TextValues} from '@/translations/textKeys'

type Names = {
  /** The current user made the change. */
  isByYou: boolean
  targetUser: string
  user: string
}

export type UpdateText = {
  /** Links to the event's album. */
  isAlbum?: boolean
  key: TextKey
  values?: TextValues
}

/** The text of an update; undefined for types that this version doesn't support. */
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
