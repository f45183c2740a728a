import {useFocusEffect} from '@react-navigation/native'
import {useCallback} from 'react'
import {useStore} from 'react-redux'
import {ACTION_SET_CURRENT_THREAD} from '@/model/chat/threadsActions'
import {ActiveThreadIdSelector, type ThreadsRootState} from '@/model/chat/threadsSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** Sets the active conversation while its screen is focused: new messages in it count as read. */
export const useActiveThread = (threadId: string) => {
  const dispatch = useAppDispatch()
  const store = useStore<ThreadsRootState>()
  useFocusEffect(
    useCallback(() => {
      if (!threadId) return undefined
      dispatch(ACTION_SET_CURRENT_THREAD({threadId}))
      return () => {
        // Another conversation's screen may have gained focus first.
        if (ActiveThreadIdSelector(store.getState()) === threadId) {
          dispatch(ACTION_SET_CURRENT_THREAD({threadId: ''}))
        }
      }
    }, [dispatch, store, threadId]),
  )
}
