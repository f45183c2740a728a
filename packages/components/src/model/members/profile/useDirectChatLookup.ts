import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {AttachPrivateChatLookupListener} from '@/model/chat/ChatFirebase'
import {selectDirectChatLookupLoaded} from '@/model/chat/threadsSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** Loads the ids of the user's direct chats. Returns whether they are loaded. */
export const useDirectChatLookup = () => {
  const dispatch = useAppDispatch()
  const userId = useSelector(selectActiveUserId)
  useEffect(() => {
    if (userId) dispatch(AttachPrivateChatLookupListener(userId))
  }, [dispatch, userId])
  return useSelector(selectDirectChatLookupLoaded)
}
