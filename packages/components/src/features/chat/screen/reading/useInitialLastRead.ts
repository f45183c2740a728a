import {useContext, useEffect, useState} from 'react'
import {useSelector} from 'react-redux'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {
  AllThreadLastReadTimestampsSelector,
  type ThreadsRootState,
} from '@/model/chat/threadsSelectors'

/** After this many milliseconds, the last-read time already includes the current visit. */
const initialReadTimeout = 500

/** The last-read time before the current visit. */
export const useInitialLastRead = () => {
  const {threadId} = useContext(ChatScreenContext)
  const lastRead = useSelector(
    (state: ThreadsRootState) => AllThreadLastReadTimestampsSelector(state)[threadId] ?? 0,
  )
  const [initialLastRead, setInitialLastRead] = useState(lastRead)
  const [hasTimedOut, setHasTimedOut] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setHasTimedOut(true), initialReadTimeout)
    return () => clearTimeout(timer)
  }, [])
  // On a device that opens the conversation for the first time, the last-read time loads a little later.
  if (!initialLastRead && lastRead && !hasTimedOut) setInitialLastRead(lastRead)
  return initialLastRead
}
