import {useCallback, useEffect, useRef, useState} from 'react'
import {useStore} from 'react-redux'
import {useAppDispatch} from '../../../model/store/useAppDispatch'
import {ACTION_STORE_MESSAGE_DRAFT} from '../../../model/chat/threadsActions'
import {
  selectThreadMessageDrafts,
  type ThreadsRootState,
} from '../../../model/chat/threadsSelectors'

/** Milliseconds of rest after which what is being written is kept. */
const pause = 500

/** Keeps what somebody is writing for the next time they open the conversation. */
export const useDraft = (threadId: string) => {
  const dispatch = useAppDispatch()
  const store = useStore<ThreadsRootState>()
  const readDraft = () => selectThreadMessageDrafts(store.getState())[threadId] ?? ''
  const [text, setText] = useState(readDraft)
  const textRef = useRef(text)

  const keep = useCallback(() => {
    const message = textRef.current
    const kept = selectThreadMessageDrafts(store.getState())[threadId] ?? ''
    if (message !== kept) dispatch(ACTION_STORE_MESSAGE_DRAFT({message, threadId}))
  }, [dispatch, store, threadId])

  useEffect(() => {
    textRef.current = text
    const timer = setTimeout(keep, pause)
    return () => clearTimeout(timer)
  }, [keep, text])

  // Whoever leaves in the middle of a word finds it again.
  useEffect(() => keep, [keep])

  return [text, setText] as const
}
