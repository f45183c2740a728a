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
import {applyEdits, type MemberEdits, recordEdits} from './memberEdits'

/** The values of a topic's form. */
type EditChatState = {
  chatDescription: string
  chatImage: string
  chatName: string
  isPrivate: boolean
  roleIds: readonly string[]
  /** '' for a new topic. */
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

type SaveState = {
  /** The topic's stored values when the user edited the fields. Sent with a save to detect conflicts. */
  baseValues: EditChatState
  /** Call after the user has seen a conflict: the next save overwrites the other changes. */
  acceptConflict: () => void
  /** Call before saving: if the response is lost, the changes may still have been stored. */
  storeSentValues: () => void
}

const newTopic = readThread({}, '')

export const EditChatContext = createContext<
  [EditChatState, (update: Update<EditChatState>) => void, SaveState]
>([
  newTopic,
  () => undefined,
  {baseValues: newTopic, acceptConflict: () => undefined, storeSentValues: () => undefined},
])

/** For each edited field, all stored values and all form values at the time of the edit. */
type EditedFields = {[Field in keyof EditChatState]?: {base: EditChatState; own: EditChatState}}

const mergeEdits = (stored: EditChatState, edited: EditedFields): EditChatState => ({
  ...stored,
  ...Object.fromEntries(
    Object.entries(edited).map(([name, {base, own}]) => {
      const field = name as keyof EditChatState
      return [field, mergeValues(base[field], own[field], stored[field])]
    }),
  ),
})

const noThread: ThreadRecord = {}
const noMembers = {}

/**
 * State of a topic's form and its selected members. If others change the topic meanwhile, edited fields are
 * kept and the rest is updated.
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
    (state: ThreadsRootState) => AllThreadMembersSelector(state)[threadId] ?? noMembers,
  )
  const [edited, setEdited] = useState<EditedFields>({})
  const [sent, setSent] = useState<EditChatState>()
  const [memberEdits, setMemberEdits] = useState<MemberEdits>({})

  const stored = readThread(thread, threadId)
  const change = (update: Update<EditChatState>) =>
    setEdited(current => {
      const before = mergeEdits(stored, current)
      const after = update(before)
      const fields = Object.keys(after) as (keyof EditChatState)[]
      const changed = fields.filter(field => !isEqual(after[field], before[field]))
      /**
       * Further typing keeps the base value, so that an unseen change by somebody else is still detected as a
       * conflict.
       */
      const findBase = (field: keyof EditChatState) => {
        const {base, own} = current[field] ?? {}
        const isUnseen = base && isConflict(base[field], own?.[field], stored[field])
        return isUnseen ? base : stored
      }
      return {
        ...current,
        ...Object.fromEntries(changed.map(field => [field, {base: findBase(field), own: after}])),
      }
    })
  const acceptConflict = () =>
    setEdited(current => {
      const own = mergeEdits(stored, current)
      return Object.fromEntries(Object.keys(current).map(field => [field, {base: stored, own}]))
    })
  const isOwnSave = (field: keyof EditChatState) =>
    sent !== undefined && isEqual(trimText(sent[field]), trimText(stored[field]))
  const toBaseEntry = ([name, {base}]: [string, {base: EditChatState}]) => {
    const field = name as keyof EditChatState
    return [field, (isOwnSave(field) ? stored : base)[field]]
  }
  const baseValues = {...stored, ...Object.fromEntries(Object.entries(edited).map(toBaseEntry))}

  const toPickerState = (edits: MemberEdits): MemberAndRolePickerState => ({
    roleIds: {},
    userIds: applyEdits(members, edits),
  })
  const updatePeople = (update: MemberAndRolePickerState | Update<MemberAndRolePickerState>) =>
    setMemberEdits(current => {
      const before = toPickerState(current)
      const after = typeof update === 'function' ? update(before) : update
      return recordEdits(current, before.userIds, after.userIds)
    })
  const shown = mergeEdits(stored, edited)
  const storeSentValues = () => setSent(shown)
  return (
    <EditChatContext value={[shown, change, {baseValues, acceptConflict, storeSentValues}]}>
      <MemberAndRolePickerContext value={[toPickerState(memberEdits), updatePeople]}>
        {children}
      </MemberAndRolePickerContext>
    </EditChatContext>
  )
}
