import {useContext, useRef, useState} from 'react'
import {useSelector, useStore} from 'react-redux'
import {useAppDispatch} from '../../store/useAppDispatch'
import {getScrollMessages} from '../content/messages'
import {getItemTimestamp, type ThreadListItem} from '../list/threadListItems'
import {useMergedThreadItems} from '../list/useMergedThreadItems'
import {selectThreadIsLoadingMoreMessages, type ThreadsRootState} from '../threadsSelectors'
import {ChatScreenContext} from './ChatScreenContext'

const step = 100
/** Milliseconds between two questions for older messages. */
const rest = 3000

/** Where the shown lines end if they end with this one; none means that all are shown. */
const timeOf = (item: ThreadListItem | undefined) => (item ? getItemTimestamp(item) : 0)

/** The newest lines, and more of them as somebody scrolls back. */
export const useThreadWindow = () => {
  const dispatch = useAppDispatch()
  const store = useStore<ThreadsRootState>()
  const {communityId, threadId, threadSubType, threadType} = useContext(ChatScreenContext)
  const items = useMergedThreadItems({threadId, threadType})
  const loadingMoreMessages = useSelector(selectThreadIsLoadingMoreMessages)
  const [shownSince, setShownSince] = useState(() => timeOf(items[step - 1]))
  const askedAtRef = useRef(0)
  const firstHidden = shownSince ? items.findIndex(item => timeOf(item) < shownSince) : -1

  const onLoadMoreMessages = () => {
    if (firstHidden >= 0) return setShownSince(timeOf(items[firstHidden + step - 1]))
    const now = Date.now()
    if (selectThreadIsLoadingMoreMessages(store.getState()) || now - askedAtRef.current < rest)
      return
    askedAtRef.current = now
    setShownSince(0)
    void dispatch(getScrollMessages({communityId, threadId, threadSubType, threadType}))
  }

  return {
    loadingMoreMessages,
    onLoadMoreMessages,
    threadContents: firstHidden >= 0 ? items.slice(0, firstHidden) : items,
  }
}
