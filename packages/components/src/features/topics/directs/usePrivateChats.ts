import {useState} from 'react'
import {useSelector} from 'react-redux'
import {useZorviAdmin} from '@/model/auth/settings/useZorviAdmin'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import type {ThreadsRootState} from '@/model/chat/threadsSelectors'
import {createChatOrder} from './chatOrder'

const none: readonly ThreadRecord[] = []

/** The person's chats outside of groups, the latest first. While nobody looks, nothing is put in order. */
export const usePrivateChats = (isShown: boolean) => {
  const [isStaff] = useZorviAdmin()
  const [orderChats] = useState(createChatOrder)
  const [last, setLast] = useState(none)
  const chats = useSelector((state: ThreadsRootState) =>
    isShown ? orderChats(state, isStaff) : last,
  )
  if (chats !== last) setLast(chats)
  return chats
}
