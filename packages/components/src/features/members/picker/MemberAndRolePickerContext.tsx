import {createContext, type Dispatch, type ReactNode, type SetStateAction, useState} from 'react'

/** The list of members that the form edits. */
export type PickerEntityType = 'roleMember' | 'threadModerator' | 'threadParticipant'

type Selection = Partial<Record<PickerEntityType, ReadonlySet<string>>>
export type MemberAndRolePickerState = {roleIds: Selection; userIds: Selection}

const emptySelection: MemberAndRolePickerState = {roleIds: {}, userIds: {}}

/** The members selected so far. The surrounding form sets the initial ones and reads them when it saves. */
export const MemberAndRolePickerContext = createContext<
  [MemberAndRolePickerState, Dispatch<SetStateAction<MemberAndRolePickerState>>]
>([emptySelection, () => undefined])

export function MemberAndRolePickerContextProvider({children}: {children: ReactNode}) {
  const state = useState(emptySelection)
  return <MemberAndRolePickerContext value={state}>{children}</MemberAndRolePickerContext>
}

export const chooseUsers =
  (entityType: PickerEntityType, userIds: Iterable<string>) =>
  (state: MemberAndRolePickerState): MemberAndRolePickerState => ({
    ...state,
    userIds: {...state.userIds, [entityType]: new Set(userIds)},
  })
