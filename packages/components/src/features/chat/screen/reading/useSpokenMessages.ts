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
import {announceUnseen} from '@/ui/announcements/announce'
import {mediaLabel} from '../../bubbles/media/messageMedia'
import {getItemTimestamp, type ThreadListItem} from '../../list/threadListItems'

/** Whoever was offline hears the last ones: the others can be read. */
const mostAtOnce = 3

const readContent = (item: ThreadListItem) => {
  if (item.type === 'update' || item.deleted) return null
  return item.type === 'poll'
    ? {ownerId: item.createdBy, text: item.question}
    : {ownerId: item.ownerId, text: item.content?.trim() || t(mediaLabel(item))}
}

/** Reads aloud what others write while the conversation is open. `items` are newest first. */
export const useSpokenMessages = (items: readonly ThreadListItem[]) => {
  const {userId} = useContext(ChatScreenContext)
  const store = useStore<UserProfilesRootState>()
  const isFocused = useIsFocused()
  const spokenUntil = useRef(Infinity)

  useEffect(() => {
    // What was there before can be read; it may still be on its way.
    void getServerTimestamp().then(now => {
      spokenUntil.current = now
    })
  }, [])

  const speak = useEffectEvent(() => {
    const firstOld = items.findIndex(item => getItemTimestamp(item) <= spokenUntil.current)
    const added = firstOld < 0 ? items : items.slice(0, firstOld)
    if (!added[0]) return
    spokenUntil.current = getItemTimestamp(added[0])
    const lines = added.flatMap(item => {
      const {ownerId = '', text} = readContent(item) ?? {}
      if (!text || ownerId === userId) return []
      return `${selectUserFullName(store.getState(), ownerId)}: ${text}`
    })
    if (isFocused && lines.length > 0) {
      announceUnseen(lines.slice(0, mostAtOnce).toReversed().join('\n'))
    }
  })
  useEffect(() => speak(), [items])
}
