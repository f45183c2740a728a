import {useEffect} from 'react'
import {useZorviAdmin} from '@/model/auth/settings/useZorviAdmin'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {AttachSupportChatListeners} from './ChatFirebase'

/**
 * Opens the user's chat with the support team. Staff members have no such chat, so no listener is
 * attached.
 */
export const useZorviSupportChat = () => {
  const dispatch = useAppDispatch()
  const navigation = useZorviNavigation()
  const [isStaff, isStaffLoading] = useZorviAdmin()

  useEffect(() => {
    if (!isStaff && !isStaffLoading) dispatch(AttachSupportChatListeners())
  }, [dispatch, isStaff, isStaffLoading])

  return {
    goToSupportChat: () => {
      navigation.goToSupportChat()
    },
  }
}
