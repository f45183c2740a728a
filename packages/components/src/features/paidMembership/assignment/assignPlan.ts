import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'

/** Puts members of a group on a plan, all in one write; settles once the back end has it. */
export const assignPlan = ({
  communityId,
  planId,
  userIds,
}: {
  communityId: string
  planId: string
  userIds: readonly string[]
}) =>
  writeWhileConnected(() =>
    FirebaseDatabase()
      .ref(databasePath`/stripe/subscriptions/membershipPlanAssignments/${communityId}`)
      .update(Object.fromEntries(userIds.map(userId => [userId, planId]))),
  )
