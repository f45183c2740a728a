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
  const [touched, setTouched] = useState<Partial<EditChatState>>({})
  const [memberEdits, setMemberEdits] = useState<MemberEdits>({})

  const stored = readThread(thread, threadId)
  const change = (update: Update<EditChatState>) =>
    setTouched(current => {
      const before: EditChatState = {...stored, ...current}
      const changed = Object.entries(update(before)).filter(
        ([field, value]) => !isEqual(value, before[field as keyof EditChatState]),
      )
      return {...current, ...Object.fromEntries(changed)}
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
    <EditChatContext value={[{...stored, ...touched}, change]}>
      <MemberAndRolePickerContext value={[showPeople(memberEdits), choosePeople]}>
        {children}
      </MemberAndRolePickerContext>
    </EditChatContext>
  )
}
