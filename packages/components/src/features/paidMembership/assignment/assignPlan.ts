import {databasePath} from '@/model/data/database/databasePath'
import {writeIfUnchanged} from '@/model/data/database/writeIfUnchanged'
import type {MembershipPlanAssignmentMap} from '@/model/payments/membershipRecords'

/** Puts members of a group on a plan, all in one write; settles once the back end has it. */
export const assignPlan = ({
  assignments,
  communityId,
  planId,
  userIds,
}: {
  /** as they are known: nothing while they are on their way */
  assignments: MembershipPlanAssignmentMap | undefined
  communityId: string
  planId: string
  userIds: readonly string[]
}) => {
  const setAll = (findPlanId: (userId: string) => string | null) =>
    Object.fromEntries(userIds.map(userId => [userId, findPlanId(userId)]))
  return writeIfUnchanged(
    databasePath`/stripe/subscriptions/membershipPlanAssignments/${communityId}`,
    setAll(() => planId),
    assignments ? setAll(userId => assignments[userId] ?? null) : {},
  )
}
