import type {ReactNode} from 'react'

/** Waits for the administration of paid memberships: a member's request for another plan. */
export const ProspectiveMemberPaymentPlanRequest: (props: {
  communityId: string
  memberId: string
  onClose: () => void
  requestedPlanId: string
}) => ReactNode = () => null
