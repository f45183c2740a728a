import {useContext, useRef, useState} from 'react'
import {useSelector, useStore} from 'react-redux'
import {useAppDispatch} from '../../store/useAppDispatch'
import {getScrollMessages} from '../content/messages'
import {useMergedThreadItems} from '../list/useMergedThreadItems'
import {selectThreadIsLoadingMoreMessages, type ThreadsRootState} from '../threadsSelectors'
import {ChatScreenContext} from './ChatScreenContext'

const step = 100
/** Milliseconds between two questions for older messages. */
const rest = 3000

/** The newest lines, and more of them as somebody scrolls back. */
export const useThreadWindow = () => {
  const dispatch = useAppDispatch()
  const store = useStore<ThreadsRootState>()
  const {communityId, threadId, threadSubType, threadType} = useContext(ChatScreenContext)
  const items = useMergedThreadItems({threadId, threadType})
  const loadingMoreMessages = useSelector(selectThreadIsLoadingMoreMessages)
  const [count, setCount] = useState(step)
  const askedAtRef = useRef(0)

  const onLoadMoreMessages = async () => {
    if (selectThreadIsLoadingMoreMessages(store.getState())) return
    if (count < items.length) {
      setCount(count + step)
      return
    }
    const now = Date.now()
    if (now - askedAtRef.current < rest) return
    askedAtRef.current = now
    await dispatch(getScrollMessages({communityId, threadId, threadSubType, threadType}))
    setCount(count + step)
  }

  return {
    loadingMoreMessages,
    onLoadMoreMessages,
    threadContents: count < items.length ? items.slice(0, count) : items,
  }
}
