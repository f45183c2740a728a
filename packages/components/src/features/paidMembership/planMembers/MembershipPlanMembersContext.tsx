import {createContext, type Dispatch, type ReactNode, type SetStateAction, useState} from 'react'
import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'
import type {TextKey} from '@/translations/textKeys'

export type MembershipPlanMembersState = {
  /** What to say after an error. */
  failureKey: TextKey
  planChooserVisible: boolean
  saveState: 'error' | 'idle' | 'saving' | 'success'
  selectedUserIds: ReadonlySet<string>
  /** Stays after the move, for the words that confirm it. */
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

/** Which members of a plan are ticked, and what becomes of their move. */
export function MembershipPlanMembersContextProvider({children}: {children: ReactNode}) {
  return (
    <MembershipPlanMembersContext value={useState(initialState)}>
      {children}
    </MembershipPlanMembersContext>
  )
}
