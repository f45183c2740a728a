import {useState} from 'react'
import {useSelector} from 'react-redux'
import {
  AllThreadMessagesSelector,
  AllThreadPollsSelector,
  AllThreadUpdatesSelector,
  type ThreadsRootState,
} from '@/model/chat/threadsSelectors'
import {mergeThreadItems, type ThreadListItem} from './threadListItems'

/** The messages, polls and updates of a conversation, newest first. */
export const useMergedThreadItems = ({
  threadId,
  threadType,
}: {
  threadId: string
  threadType: string
}): readonly ThreadListItem[] => {
  const messages = useSelector(
    (state: ThreadsRootState) => AllThreadMessagesSelector(state)[threadId],
  )
  const polls = useSelector((state: ThreadsRootState) => AllThreadPollsSelector(state)[threadId])
  const updates = useSelector(
    (state: ThreadsRootState) => AllThreadUpdatesSelector(state)[threadId],
  )
  const sources = [messages, polls, updates, threadType] as const
  const merge = (previousItems?: readonly ThreadListItem[]) => ({
    items: mergeThreadItems({messages, polls, updates}, threadType, previousItems),
    sources,
  })
  const [merged, setMerged] = useState(() => merge())
  if (sources.every((source, index) => source === merged.sources[index])) return merged.items
  const next = merge(merged.sources[3] === threadType ? merged.items : undefined)
  setMerged(next)
  return next.items
}
