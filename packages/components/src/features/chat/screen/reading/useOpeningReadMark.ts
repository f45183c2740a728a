import {useContext, useEffect, useState} from 'react'
import {useSelector} from 'react-redux'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {
  AllThreadLastReadTimestampsSelector,
  type ThreadsRootState,
} from '@/model/chat/threadsSelectors'

/** By then the visit itself has been marked. */
const tooLate = 500

/** Up to when the conversation had been read as it was opened; the visit itself doesn't count. */
export const useOpeningReadMark = () => {
  const {threadId} = useContext(ChatScreenContext)
  const lastRead = useSelector(
    (state: ThreadsRootState) => AllThreadLastReadTimestampsSelector(state)[threadId] ?? 0,
  )
  const [mark, setMark] = useState(lastRead)
  const [isTooLate, setIsTooLate] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setIsTooLate(true), tooLate)
    return () => clearTimeout(timer)
  }, [])
  // A device that sees the conversation for the first time hears of it a little later.
  if (!mark && lastRead && !isTooLate) setMark(lastRead)
  return mark
}
