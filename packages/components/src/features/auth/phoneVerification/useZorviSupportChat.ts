import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {AttachSupportChatListeners} from '../../chat/ChatFirebase'
import {useZorviNavigation} from '../../navigation/useZorviNavigation'
import {selectIsZorviAdmin, selectIsZorviAdminLoading} from '../../store/uiSelectors'
import {useAppDispatch} from '../../store/useAppDispatch'

/** Opens the person's chat with the support team, whose own members have none. */
export const useZorviSupportChat = () => {
  const dispatch = useAppDispatch()
  const navigation = useZorviNavigation()
  const isStaff = useSelector(selectIsZorviAdmin)
  const isStaffLoading = useSelector(selectIsZorviAdminLoading)

  useEffect(() => {
    if (!isStaff && !isStaffLoading) dispatch(AttachSupportChatListeners())
  }, [dispatch, isStaff, isStaffLoading])

  return {
    goToSupportChat: () => {
      dispatch(navigation.goToSupportChat())
    },
  }
}
