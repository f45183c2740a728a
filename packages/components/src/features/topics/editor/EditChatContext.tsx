import {isEqual} from 'es-toolkit/predicate/isEqual'
import {createContext, type ReactNode, useState} from 'react'
import {useSelector} from 'react-redux'
import {
  MemberAndRolePickerContext,
  type MemberAndRolePickerState,
} from '@/features/members/picker/MemberAndRolePickerContext'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {
  AllThreadMembersSelector,
  AllThreadsSelector,
  type ThreadsRootState,
} from '@/model/chat/threadsSelectors'
import {ChatSubType} from '@/model/chat/threadTypes'
import {isConflict, mergeValues, trimText} from '@/ui/forms/mergeValues'
import {applyEdits, type MemberEdits, noteEdits} from './memberEdits'

/** A topic as its form has it. */
type EditChatState = {
  chatDescription: string
  chatImage: string
  chatName: string
  isPrivate: boolean
  roleIds: readonly string[]
  /** Empty for a new one. */
  threadId: string
}

type Update<State> = (state: State) => State

const readThread = (thread: ThreadRecord, threadId: string): EditChatState => ({
  chatDescription: thread.notes ?? '',
  chatImage: thread.heroImageUrl ?? '',
  chatName: thread.name ?? '',
  isPrivate: thread.threadSubType === ChatSubType.PRIVATE,
  roleIds: Object.keys(thread.roleIds ?? {}),
  threadId,
})

type Reading = {
  /** The topic as it was under what was entered: a save names it. */
  asRead: EditChatState
  /** They have heard that somebody else changed it too: the next save writes over that. */
  noteChange: () => void
  /** What the form holds is on its way: if the answer gets lost, the topic may have it all the same. */
  noteSending: () => void
}

const newTopic = readThread({}, '')

export const EditChatContext = createContext<
  [EditChatState, (update: Update<EditChatState>) => void, Reading]
>([
  newTopic,
  () => undefined,
  {asRead: newTopic, noteChange: () => undefined, noteSending: () => undefined},
])

/** For each changed field: what the topic held when it was changed, and what the form held then. */
type Touched = {[Field in keyof EditChatState]?: {over: EditChatState; own: EditChatState}}

const applyTouched = (stored: EditChatState, touched: Touched): EditChatState => ({
  ...stored,
  ...Object.fromEntries(
    Object.entries(touched).map(([name, {over, own}]) => {
      const field = name as keyof EditChatState
      return [field, mergeValues(over[field], own[field], stored[field])]
    }),
  ),
})

const noThread: ThreadRecord = {}
const nobody = {}

/**
 * Holds the form of a topic, and the people chosen for it. Others may change the topic meanwhile:
 * what was touched stays, the rest follows.
 */
export function EditChatContextProvider({
  children,
  threadId = '',
}: {
  children: ReactNode
  threadId?: string
}) {
  const thread = useSelector(
    (state: ThreadsRootState) => AllThreadsSelector(state)[threadId] ?? noThread,
  )
  const members = useSelector(
    (state: ThreadsRootState) => AllThreadMembersSelector(state)[threadId] ?? nobody,
  )
  const [touched, setTouched] = useState<Touched>({})
  const [sent, setSent] = useState<EditChatState>()
  const [memberEdits, setMemberEdits] = useState<MemberEdits>({})

  const stored = readThread(thread, threadId)
  const change = (update: Update<EditChatState>) =>
    setTouched(current => {
      const before = applyTouched(stored, current)
      const after = update(before)
      const fields = Object.keys(after) as (keyof EditChatState)[]
      const changed = fields.filter(field => !isEqual(after[field], before[field]))
      /** Typing on shows nobody what somebody else has written there meanwhile. */
      const findRead = (field: keyof EditChatState) => {
        const {over, own} = current[field] ?? {}
        const isUnseen = over && isConflict(over[field], own?.[field], stored[field])
        return isUnseen ? over : stored
      }
      return {
        ...current,
        ...Object.fromEntries(changed.map(field => [field, {over: findRead(field), own: after}])),
      }
    })
  const noteChange = () =>
    setTouched(current => {
      const own = applyTouched(stored, current)
      return Object.fromEntries(Object.keys(current).map(field => [field, {over: stored, own}]))
    })
  const isOwnSave = (field: keyof EditChatState) =>
    sent !== undefined && isEqual(trimText(sent[field]), trimText(stored[field]))
  const readField = ([name, {over}]: [string, {over: EditChatState}]) => {
    const field = name as keyof EditChatState
    return [field, (isOwnSave(field) ? stored : over)[field]]
  }
  const asRead = {...stored, ...Object.fromEntries(Object.entries(touched).map(readField))}

  const showPeople = (edits: MemberEdits): MemberAndRolePickerState => ({
    roleIds: {},
    userIds: applyEdits(members, edits),
  })
  const choosePeople = (update: MemberAndRolePickerState | Update<MemberAndRolePickerState>) =>
    setMemberEdits(current => {
      const before = showPeople(current)
      const after = typeof update === 'function' ? update(before) : update
      return noteEdits(current, before.userIds, after.userIds)
    })
  const shown = applyTouched(stored, touched)
  const noteSending = () => setSent(shown)
  return (
    <EditChatContext value={[shown, change, {asRead, noteChange, noteSending}]}>
      <MemberAndRolePickerContext value={[showPeople(memberEdits), choosePeople]}>
        {children}
      </MemberAndRolePickerContext>
    </EditChatContext>
  )
}
