import {createContext, type ReactNode, useContext} from 'react'
import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import type {RoleRecord} from '@/model/roles/roleRecords'
import {useHasOpened} from '@/ui/overlays/layers/useHasOpened'

type ModalProps = {onDismiss: () => void; visible: boolean}

/** The role belongs to the group of the surrounding `CommunityContext`. */
export type RoleInfoProps = ModalProps & {
  /** Names the opener, for analytics: "userProfile", "membersTab"… */
  context: string
  role: RoleRecord
}

export type UserProfileModalProps = ModalProps & {
  contextCommunityId?: string
  /** False hides all actions and links. */
  interactive?: boolean
  /** Other members to browse from this profile, and the title of their list. */
  moreMembersBucketName?: string
  moreMembersList?: readonly string[]
  moreMembersTitle?: string
  /** False also lets users edit their own profile, and admins decide about requests. */
  readOnly?: boolean
  userId: string
}

export type ManageMemberModalProps = ModalProps & {memberId: string}

export type MemberInsightsModalProps = ModalProps & {
  communityId: string
  member: CommunityMemberRecord | null
  memberId: string
}

/** Render functions instead of components, so that a modal's module is evaluated only when it first opens. */
export type MemberModals = {
  ManageMemberModal: (props: ManageMemberModalProps) => ReactNode
  MemberInsightsModal: (props: MemberInsightsModalProps) => ReactNode
  RoleInfo: (props: RoleInfoProps) => ReactNode
  UserProfileModal: (props: UserProfileModalProps) => ReactNode
}

/**
 * Modals that open from everywhere, including from each other. The app's shell provides them: with
 * direct imports the role and profile modals would import each other in a circle.
 */
export const MemberModalsContext = createContext<MemberModals | null>(null)

/**
 * Null until the modal first opens. It stays mounted after closing, because a modal that it opened
 * may still be visible.
 */
const useLazyModals = (visible: boolean) => {
  const modals = useContext(MemberModalsContext)
  const hasOpened = useHasOpened(visible)
  return hasOpened ? modals : null
}

/** A role with its perks, permissions and members; admins manage it there. */
export const RoleInfo = (props: RoleInfoProps) => useLazyModals(props.visible)?.RoleInfo(props)

/** A user's profile in a modal. */
export const UserProfileModal = (props: UserProfileModalProps) =>
  useLazyModals(props.visible)?.UserProfileModal(props)

/** Lets an admin edit one member of the surrounding `CommunityContext`'s group. */
export const ManageMemberModal = (props: ManageMemberModalProps) =>
  useLazyModals(props.visible)?.ManageMemberModal(props)

/** A member's activity, payments and private answers, for admins. */
export const MemberInsightsModal = (props: MemberInsightsModalProps) =>
  useLazyModals(props.visible)?.MemberInsightsModal(props)
