import {databasePath} from '@/model/data/database/databasePath'
import {writeIfUnchanged} from '@/model/data/database/writeIfUnchanged'
import type {MembershipPlanAssignmentMap} from '@/model/payments/membershipRecords'

/** Assigns a plan to members in a single write. Resolves when the back end has stored it. */
export const assignPlan = ({
  assignments,
  communityId,
  planId,
  userIds,
}: {
  /** the current assignments; undefined while loading */
  assignments: MembershipPlanAssignmentMap | undefined
  communityId: string
  planId: string
  userIds: readonly string[]
}) => {
  const setAll = (getPlanId: (userId: string) => string | null) =>
    Object.fromEntries(userIds.map(userId => [userId, getPlanId(userId)]))
  return writeIfUnchanged(
    databasePath`/stripe/subscriptions/membershipPlanAssignments/${communityId}`,
    setAll(() => planId),
    assignments ? setAll(userId => assignments[userId] ?? null) : {},
  )
}
