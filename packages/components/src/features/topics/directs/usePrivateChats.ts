/*
 * Connects a component to its own chat order selector. While the list is hidden, the last result
 * is returned instead, so changes of the chats cause no sorting.
 */
import {useState} from 'react'
import {useSelector} from 'react-redux'
import {useZorviAdmin} from '@/model/auth/settings/useZorviAdmin'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import type {ThreadsRootState} from '@/model/chat/threadsSelectors'
import {createChatOrder} from './chatOrder'

const noChats: readonly ThreadRecord[] = []

/** The user's private chats, the latest first. Not updated while the list is hidden. */
export const usePrivateChats = (isShown: boolean) => {
  const [isStaff] = useZorviAdmin()
  // Passed as an initializer, so the selector and its cached entries last as long as the
  // component.
  const [orderChats] = useState(createChatOrder)
  const [lastChats, setLastChats] = useState(noChats)
  const chats = useSelector((state: ThreadsRootState) =>
    isShown ? orderChats(state, isStaff) : lastChats,
  )
  // React renders again at once after this. It ends there because the selector returns the same
  // array until something changes.
  if (chats !== lastChats) setLastChats(chats)
  return chats
}
