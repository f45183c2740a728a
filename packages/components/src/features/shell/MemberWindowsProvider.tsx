import type {ReactNode} from 'react'
import {type MemberWindows, MemberWindowsContext} from '../members/memberWindows'

const windows: MemberWindows = {
  ManageMemberModal: () => null,
  RoleInfo: () => null,
  UserProfileModal: () => null,
}

/** Lets every screen, sheet and window open a role, a person's profile and the member editor. */
export const MemberWindowsProvider = ({children}: {children: ReactNode}) => (
  <MemberWindowsContext value={windows}>{children}</MemberWindowsContext>
)
