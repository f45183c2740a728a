import {createContext, type ReactNode, useContext} from 'react'
import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import type {RoleRecord} from '@/model/roles/roleRecords'
import {useHasOpened} from '@/ui/overlays/layers/useHasOpened'

type WindowProps = {onDismiss: () => void; visible: boolean}

/** The role belongs to the group around the opener. */
export type RoleInfoProps = WindowProps & {
  /** Names the opener: "userProfile", "membersTab"… */
  context: string
  role: RoleRecord
}

export type UserProfileModalProps = WindowProps & {
  contextCommunityId?: string
  /** False: nothing in the profile acts or leads anywhere. */
  interactive?: boolean
  /** People to leaf through from there, and what they have in common. */
  moreMembersBucketName?: string
  moreMembersList?: readonly string[]
  moreMembersTitle?: string
  /** False also offers to edit one's own profile and to decide about the other person. */
  readOnly?: boolean
  userId: string
}

export type ManageMemberModalProps = WindowProps & {memberId: string}

export type MemberInsightsModalProps = WindowProps & {
  communityId: string
  member: CommunityMemberRecord | null
  memberId: string
}

/** Each window is drawn by a function, so that its code runs when it first opens. */
export type MemberWindows = {
  ManageMemberModal: (props: ManageMemberModalProps) => ReactNode
  MemberInsightsModal: (props: MemberInsightsModalProps) => ReactNode
  RoleInfo: (props: RoleInfoProps) => ReactNode
  UserProfileModal: (props: UserProfileModalProps) => ReactNode
}

/**
 * The windows that open from anywhere, and from each other: the frame of the app fills this, so that
 * a role can lead to its members, a member to their roles, and neither imports the other.
 */
export const MemberWindowsContext = createContext<MemberWindows | null>(null)

/** Null until first opened: most never are. A closed one stays, for what it opened may still show. */
const useWindows = (visible: boolean) => {
  const windows = useContext(MemberWindowsContext)
  const isNeeded = useHasOpened(visible)
  return isNeeded ? windows : null
}

/** Tells what a role is and grants, and who holds it; admins manage it there. */
export const RoleInfo = (props: RoleInfoProps) => useWindows(props.visible)?.RoleInfo(props)

/** A person's profile in a window. */
export const UserProfileModal = (props: UserProfileModalProps) =>
  useWindows(props.visible)?.UserProfileModal(props)

/** Where admins change one member of the active group. */
export const ManageMemberModal = (props: ManageMemberModalProps) =>
  useWindows(props.visible)?.ManageMemberModal(props)

/** What admins know of one member of a group. */
export const MemberInsightsModal = (props: MemberInsightsModalProps) =>
  useWindows(props.visible)?.MemberInsightsModal(props)
