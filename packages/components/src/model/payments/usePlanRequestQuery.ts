import {useQuery} from '@tanstack/react-query'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'

export const PlanRequestQueryKey = (communityId: string, userId: string) =>
  ['membershipPlanRequest', communityId, userId] as const

/** The id of the plan that the user has requested and no leader has decided on yet; null if there is none. */
export const usePlanRequestQuery = ({
  communityId,
  enabled,
  userId,
}: {
  communityId: string
  enabled: boolean
  userId: string
}) => {
  const path = databasePath`/stripe/subscriptions/membershipPlanRequests/${communityId}/${userId}`
  return useQuery({
    enabled: enabled && userId !== '',
    queryFn: async () => (await FirebaseDatabase().ref(path).once('value')).val<string>(),
    queryKey: PlanRequestQueryKey(communityId, userId),
  })
}
