import {createContext, type Dispatch, type ReactNode, type SetStateAction, useState} from 'react'
import {useSelector} from 'react-redux'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'
import {selectActiveGroupAllMembershipPlanUserIds} from '@/model/payments/plans/planSelectors'
import type {RootState} from '@/model/store/RootState'
import type {TextKey} from '@/translations/textKeys'

export type MembershipPlanMembersState = {
  /** The message for `saveState: 'error'`. */
  failureKey: TextKey
  planChooserVisible: boolean
  saveState: 'error' | 'idle' | 'saving' | 'success'
  selectedUserIds: ReadonlySet<string>
  /** Remains set after the move, for the confirmation message. */
  targetPlan: MembershipPlanRecord | null
}

const initialState: MembershipPlanMembersState = {
  failureKey: 'planMembers:somethingWentWrongBody',
  planChooserVisible: false,
  saveState: 'idle',
  selectedUserIds: new Set(),
  targetPlan: null,
}

export const MembershipPlanMembersContext = createContext<
  [MembershipPlanMembersState, Dispatch<SetStateAction<MembershipPlanMembersState>>]
>([initialState, () => undefined])

/** The selected members of a plan, and the state of moving them to another plan. */
export function MembershipPlanMembersContextProvider({
  children,
  planId,
}: {
  children: ReactNode
  planId: string
}) {
  const [state, setState] = useState(initialState)
  const communityId = useInitialGroupId()
  const planUserIds = useSelector((root: RootState) =>
    selectActiveGroupAllMembershipPlanUserIds(root, communityId).get(planId),
  )
  // Those who have left the group, or whom another leader has moved, are no longer in the list to be deselected.
  const selectedUserIds = new Set(
    [...state.selectedUserIds].filter(userId => planUserIds?.has(userId)),
  )
  return (
    <MembershipPlanMembersContext value={[{...state, selectedUserIds}, setState]}>
      {children}
    </MembershipPlanMembersContext>
  )
}
