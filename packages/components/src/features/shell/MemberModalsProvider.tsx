import type {ReactNode} from 'react'
import {ManageMemberModalImpl} from '@/features/members/editor/ManageMemberModalImpl'
import {MemberInsightsModalImpl} from '@/features/members/insights/MemberInsightsModalImpl'
import {type MemberModals, MemberModalsContext} from '@/features/members/memberModals'
import {UserProfileModalImpl} from '@/features/members/profile/UserProfileModalImpl'
import {RoleInfoImpl} from '@/features/roles/info/RoleInfoImpl'

const modals: MemberModals = {
  ManageMemberModal: props => <ManageMemberModalImpl {...props} />,
  MemberInsightsModal: props => <MemberInsightsModalImpl {...props} />,
  RoleInfo: props => <RoleInfoImpl {...props} />,
  UserProfileModal: props => <UserProfileModalImpl {...props} />,
}

/** Lets all screens, sheets and modals open roles, user profiles and the member editor. */
export const MemberModalsProvider = ({children}: {children: ReactNode}) => (
  <MemberModalsContext value={modals}>{children}</MemberModalsContext>
)
