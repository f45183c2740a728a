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

export const noMentions: MessageMentions = {}
const emptyDraft: Draft = {mentions: noMentions, text: ''}

/** Milliseconds after the last change. */
const saveDelay = 500

/** Stores the unsent text of a conversation until the user opens it again. */
export const useDraft = (threadId: string) => {
  const dispatch = useAppDispatch()
  const store = useStore<ThreadsRootState>()
  const readDraft = useCallback((): Draft => {
    const state = store.getState()
    return {
      mentions: selectThreadDraftMentions(state)[threadId] ?? noMentions,
      text: selectThreadMessageDrafts(state)[threadId] ?? '',
    }
  }, [store, threadId])
  const [draft, setDraft] = useState(readDraft)
  const latest = useRef(draft)
  /** The store notifies with a delay, in which the user may have typed on. */
  const lastStored = useRef(draft)

  const saveDraft = useCallback(() => {
    const {mentions, text} = latest.current
    // Text that wasn't changed here may have been changed or sent from another screen meanwhile.
    const isUnchanged = latest.current === lastStored.current
    // After leaving the conversation or signing out, the draft must not be stored again.
    const hasLeftThread = !AllThreadsSelector(store.getState())[threadId]
    if (isUnchanged || hasLeftThread || isEqual(latest.current, readDraft())) return
    lastStored.current = latest.current
    const named = Object.keys(mentions).length > 0 ? {mentions} : undefined
    dispatch(ACTION_STORE_MESSAGE_DRAFT({...named, message: text, threadId}))
  }, [dispatch, readDraft, store, threadId])

  useEffect(() => {
    latest.current = draft
    const timer = setTimeout(saveDraft, saveDelay)
    return () => clearTimeout(timer)
  }, [draft, saveDraft])

  // A notification may open the same conversation above this screen. The draft can be edited or sent there.
  useEffect(
    () =>
      store.subscribe(() => {
        const stored = readDraft()
        const hasLeftThread = !AllThreadsSelector(store.getState())[threadId]
        if (hasLeftThread || isEqual(stored, lastStored.current)) return
        lastStored.current = stored
        latest.current = stored
        setDraft(stored)
      }),
    [readDraft, store, threadId],
  )

  // Saves without the delay when the screen closes or the app moves to the background.
  useEffect(() => saveDraft, [saveDraft])
  useEffect(() => onMovedToBackground(saveDraft), [saveDraft])

  /** Saves immediately, so that a sent text doesn't reappear if the app is closed right after. */
  const clearDraft = () => {
    latest.current = emptyDraft
    setDraft(emptyDraft)
    saveDraft()
  }
  return {clearDraft, draft, setDraft}
}
