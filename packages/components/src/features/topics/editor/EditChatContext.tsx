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
import {mergeValues} from '@/ui/forms/mergeValues'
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

export const EditChatContext = createContext<
  [EditChatState, (update: Update<EditChatState>) => void]
>([readThread({}, ''), () => undefined])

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
  const [memberEdits, setMemberEdits] = useState<MemberEdits>({})

  const stored = readThread(thread, threadId)
  const change = (update: Update<EditChatState>) =>
    setTouched(current => {
      const before = applyTouched(stored, current)
      const after = update(before)
      const changed = Object.keys(after).filter(
        field =>
          !isEqual(after[field as keyof EditChatState], before[field as keyof EditChatState]),
      )
      return {
        ...current,
        ...Object.fromEntries(changed.map(field => [field, {own: after, over: stored}])),
      }
    })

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
  return (
    <EditChatContext value={[applyTouched(stored, touched), change]}>
      <MemberAndRolePickerContext value={[showPeople(memberEdits), choosePeople]}>
        {children}
      </MemberAndRolePickerContext>
    </EditChatContext>
  )
}
