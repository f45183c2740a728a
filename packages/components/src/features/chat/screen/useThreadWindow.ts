import {useContext, useRef, useState} from 'react'
import {useSelector, useStore} from 'react-redux'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {getScrollMessages} from '@/model/chat/content/messages'
import {
  selectThreadIsLoadingMoreMessages,
  selectThreadNumMessagesLoadedLast,
  type ThreadsRootState,
} from '@/model/chat/threadsSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {getItemTimestamp, type ThreadListItem, withoutGap} from '../list/threadListItems'
import {useMergedThreadItems} from '../list/useMergedThreadItems'

const step = 100
/** Milliseconds until the beginning, or a failure, is asked for older messages once more. */
const rest = 3000

/** Where the shown lines end if they end with this one; none means that all are shown. */
const timeOf = (item: ThreadListItem | undefined) => (item ? getItemTimestamp(item) : 0)

/** The newest lines, and more of them as somebody scrolls back. */
export const useThreadWindow = () => {
  const dispatch = useAppDispatch()
  const store = useStore<ThreadsRootState>()
  const {communityId, threadId, threadSubType, threadType} = useContext(ChatScreenContext)
  const [isComplete, setIsComplete] = useState(false)
  const allItems = useMergedThreadItems({threadId, threadType})
  const items = isComplete ? allItems : withoutGap(allItems, step)
  const loadingMoreMessages = useSelector(selectThreadIsLoadingMoreMessages)
  const [shownSince, setShownSince] = useState(() => timeOf(items[step - 1]))
  const restsUntilRef = useRef(0)
  const firstHidden = shownSince ? items.findIndex(item => timeOf(item) < shownSince) : -1

  const loadOlder = async () => {
    const isLoading = selectThreadIsLoadingMoreMessages(store.getState())
    if (isLoading || Date.now() < restsUntilRef.current) return
    setShownSince(0)
    const thread = {communityId, threadId, threadSubType, threadType}
    const hasMore = await dispatch(getScrollMessages(thread))
    // The list tells only once that its start is near: whoever scrolls fast must not be turned away.
    if (hasMore) return
    restsUntilRef.current = Date.now() + rest
    // Otherwise it has failed.
    if (selectThreadNumMessagesLoadedLast(store.getState()) === 0) setIsComplete(true)
  }
  const onLoadMoreMessages = () => {
    if (firstHidden >= 0) setShownSince(timeOf(items[firstHidden + step - 1]))
    else void loadOlder()
  }

  return {
    loadingMoreMessages,
    onLoadMoreMessages,
    threadContents: firstHidden >= 0 ? items.slice(0, firstHidden) : items,
  }
}
