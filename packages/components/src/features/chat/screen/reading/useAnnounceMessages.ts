import {useIsFocused} from '@react-navigation/native'
import {useContext, useEffect, useEffectEvent, useRef} from 'react'
import {useStore} from 'react-redux'
import {
  selectUserFullName,
  type UserProfilesRootState,
} from '@/model/auth/profiles/userProfilesSelectors'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {getServerTimestamp} from '@/model/data/database/getServerTimestamp'
import {t} from '@/translations/translate'
import {announceOnce} from '@/ui/announcements/announce'
import {mediaLabel} from '../../bubbles/media/messageMedia'
import {getItemTimestamp, type ThreadListItem} from '../../list/threadListItems'

/** After a reconnect, only the newest messages are announced. */
const maxAnnounced = 3

const getSpokenContent = (item: ThreadListItem) => {
  if (item.type === 'update' || item.deleted) return null
  return item.type === 'poll'
    ? {ownerId: item.createdBy, text: item.question}
    : {ownerId: item.ownerId, text: item.content?.trim() || t(mediaLabel(item))}
}

/** Announces new messages of other users to screen readers. `items` are newest first. */
export const useAnnounceMessages = (items: readonly ThreadListItem[]) => {
  const {userId} = useContext(ChatScreenContext)
  const store = useStore<UserProfilesRootState>()
  const isFocused = useIsFocused()
  const announcedUntil = useRef(Infinity)

  useEffect(() => {
    // Skips messages from before the screen opened, which may still be loading.
    void getServerTimestamp().then(now => {
      announcedUntil.current = now
    })
  }, [])

  const announceNewItems = useEffectEvent(() => {
    const firstOld = items.findIndex(item => getItemTimestamp(item) <= announcedUntil.current)
    const added = firstOld < 0 ? items : items.slice(0, firstOld)
    if (!added[0]) return
    announcedUntil.current = getItemTimestamp(added[0])
    const lines = added.flatMap(item => {
      const {ownerId = '', text} = getSpokenContent(item) ?? {}
      if (!text || ownerId === userId) return []
      return `${selectUserFullName(store.getState(), ownerId)}: ${text}`
    })
    if (isFocused && lines.length > 0) {
      announceOnce(lines.slice(0, maxAnnounced).toReversed().join('\n'))
    }
  })
  useEffect(() => announceNewItems(), [items])
}
