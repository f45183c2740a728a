import type {ReactNode} from 'react'

/** Waits for the administration of paid memberships: a member's request for another plan. */
export const ProspectiveMemberPaymentPlanRequest: (props: {
  communityId: string
  memberId: string
  onClose: () => void
  requestedPlanId: string
}) => ReactNode = () => null

/** Waits for the administration of paid memberships: the plan of one member. */
export const MembershipPlanChooser: (props: {memberId: string}) => ReactNode = () => null
/** Waits for the administration of paid memberships: the end of one member's trial. */
export const FreeTrialOverride: (props: {memberId: string}) => ReactNode = () => null
