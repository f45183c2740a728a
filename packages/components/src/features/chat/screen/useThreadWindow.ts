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

const pageSize = 100
/**
 * Milliseconds until older messages can be requested again, after a failure or at the start of the
 * conversation.
 */
const retryDelay = 3000

/** The timestamp from which items are shown if this is the oldest one; 0 shows all. */
const timestampOf = (item: ThreadListItem | undefined) => (item ? getItemTimestamp(item) : 0)

/** The newest items of the conversation. Scrolling up shows older ones and then loads more. */
export const useThreadWindow = () => {
  const dispatch = useAppDispatch()
  const store = useStore<ThreadsRootState>()
  const {communityId, threadId, threadSubType, threadType} = useContext(ChatScreenContext)
  const [isComplete, setIsComplete] = useState(false)
  const allItems = useMergedThreadItems({threadId, threadType})
  const items = isComplete ? allItems : withoutGap(allItems, pageSize)
  const loadingMoreMessages = useSelector(selectThreadIsLoadingMoreMessages)
  const [shownSince, setShownSince] = useState(() => timestampOf(items[pageSize - 1]))
  const nextLoadAtRef = useRef(0)
  const firstHiddenIndex = shownSince ? items.findIndex(item => timestampOf(item) < shownSince) : -1

  const loadOlder = async () => {
    const isLoading = selectThreadIsLoadingMoreMessages(store.getState())
    if (isLoading || Date.now() < nextLoadAtRef.current) return
    setShownSince(0)
    const thread = {communityId, threadId, threadSubType, threadType}
    const hasMore = await dispatch(getScrollMessages(thread))
    // Only an empty page delays the next request. The list reports only once that its start is near, so a
    // fast scroll needs the next page immediately.
    if (hasMore) return
    nextLoadAtRef.current = Date.now() + retryDelay
    // After a failure, the number is -1.
    if (selectThreadNumMessagesLoadedLast(store.getState()) === 0) setIsComplete(true)
  }
  const onLoadMoreMessages = () => {
    if (firstHiddenIndex >= 0) setShownSince(timestampOf(items[firstHiddenIndex + pageSize - 1]))
    else void loadOlder()
  }

  return {
    loadingMoreMessages,
    onLoadMoreMessages,
    threadContents: firstHiddenIndex >= 0 ? items.slice(0, firstHiddenIndex) : items,
  }
}
