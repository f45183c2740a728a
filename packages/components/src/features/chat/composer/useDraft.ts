import {isEqual} from 'es-toolkit/predicate/isEqual'
import {useCallback, useEffect, useRef, useState} from 'react'
import {useStore} from 'react-redux'
import type {MessageMentions} from '@/model/chat/chatRecords'
import {ACTION_STORE_MESSAGE_DRAFT} from '@/model/chat/threadsActions'
import {
  AllThreadsSelector,
  selectThreadDraftMentions,
  selectThreadMessageDrafts,
  type ThreadsRootState,
} from '@/model/chat/threadsSelectors'
import {onMovedToBackground} from '@/model/store/onMovedToBackground'
import {useAppDispatch} from '@/model/store/useAppDispatch'

type Draft = {mentions: MessageMentions; text: string}

export const nobody: MessageMentions = {}
const nothing: Draft = {mentions: nobody, text: ''}

/** Milliseconds of rest after which what is being written is kept. */
const pause = 500

/** Keeps what somebody is writing for the next time they open the conversation. */
export const useDraft = (threadId: string) => {
  const dispatch = useAppDispatch()
  const store = useStore<ThreadsRootState>()
  const readDraft = useCallback((): Draft => {
    const state = store.getState()
    return {
      mentions: selectThreadDraftMentions(state)[threadId] ?? nobody,
      text: selectThreadMessageDrafts(state)[threadId] ?? '',
    }
  }, [store, threadId])
  const [draft, setDraft] = useState(readDraft)
  const latest = useRef(draft)

  const keep = useCallback(() => {
    const {mentions, text} = latest.current
    // They have left the conversation, or signed out: the next person here must not find it.
    const isGone = !AllThreadsSelector(store.getState())[threadId]
    if (isGone || isEqual(latest.current, readDraft())) return
    const named = Object.keys(mentions).length > 0 ? {mentions} : undefined
    dispatch(ACTION_STORE_MESSAGE_DRAFT({...named, message: text, threadId}))
  }, [dispatch, readDraft, store, threadId])

  useEffect(() => {
    latest.current = draft
    const timer = setTimeout(keep, pause)
    return () => clearTimeout(timer)
  }, [draft, keep])

  // Whoever leaves in the middle of a word finds it again, also when the app ends meanwhile.
  useEffect(() => keep, [keep])
  useEffect(() => onMovedToBackground(keep), [keep])

  /** At once: whoever closes the app right after sending must not find it written again. */
  const clearDraft = () => {
    latest.current = nothing
    setDraft(nothing)
    keep()
  }
  return {clearDraft, draft, setDraft}
}
