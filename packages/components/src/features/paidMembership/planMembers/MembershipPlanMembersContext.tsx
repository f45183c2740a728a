import {createContext, type Dispatch, type ReactNode, type SetStateAction, useState} from 'react'
import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'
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
export function MembershipPlanMembersContextProvider({children}: {children: ReactNode}) {
  return (
    <MembershipPlanMembersContext value={useState(initialState)}>
      {children}
    </MembershipPlanMembersContext>
  )
}
