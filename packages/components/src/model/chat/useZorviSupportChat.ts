import {useEffect} from 'react'
import {useZorviAdmin} from '@/model/auth/settings/useZorviAdmin'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {AttachSupportChatListeners} from './ChatFirebase'

/** Opens the person's chat with the support team, whose own members have none. */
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
