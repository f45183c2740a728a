import {createContext, type Dispatch, type ReactNode, type SetStateAction, useState} from 'react'

/** Which set of people an editor changes. */
export type PickerEntityType = 'roleMember' | 'threadModerator' | 'threadParticipant'

type Chosen = Partial<Record<PickerEntityType, ReadonlySet<string>>>
export type MemberAndRolePickerState = {roleIds: Chosen; userIds: Chosen}

const nobodyChosen: MemberAndRolePickerState = {roleIds: {}, userIds: {}}

/** The people chosen so far; the editor around it fills it at first and reads it when it saves. */
export const MemberAndRolePickerContext = createContext<
  [MemberAndRolePickerState, Dispatch<SetStateAction<MemberAndRolePickerState>>]
>([nobodyChosen, () => undefined])

export function MemberAndRolePickerContextProvider({children}: {children: ReactNode}) {
  const state = useState(nobodyChosen)
  return <MemberAndRolePickerContext value={state}>{children}</MemberAndRolePickerContext>
}

export const chooseUsers =
  (entityType: PickerEntityType, userIds: Iterable<string>) =>
  (state: MemberAndRolePickerState): MemberAndRolePickerState => ({
    ...state,
    userIds: {...state.userIds, [entityType]: new Set(userIds)},
  })
