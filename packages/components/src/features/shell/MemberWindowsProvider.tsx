import type {ReactNode} from 'react'
import {ManageMemberWindow} from '@/features/members/editor/ManageMemberWindow'
import {MemberInsightsWindow} from '@/features/members/insights/MemberInsightsWindow'
import {type MemberWindows, MemberWindowsContext} from '@/features/members/memberWindows'
import {UserProfileWindow} from '@/features/members/profile/UserProfileWindow'
import {RoleInfoWindow} from '@/features/roles/info/RoleInfoWindow'

const windows: MemberWindows = {
  ManageMemberModal: props => <ManageMemberWindow {...props} />,
  MemberInsightsModal: props => <MemberInsightsWindow {...props} />,
  RoleInfo: props => <RoleInfoWindow {...props} />,
  UserProfileModal: props => <UserProfileWindow {...props} />,
}

/** Lets all screens, sheets and modals open roles, user profiles and the member editor. */
export const MemberWindowsProvider = ({children}: {children: ReactNode}) => (
  <MemberWindowsContext value={windows}>{children}</MemberWindowsContext>
)
