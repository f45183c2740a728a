import {useMutation, useQuery, useQueryClient} from '@tanstack/react-query'
import {useRef} from 'react'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {refusalKey} from '@/model/data/calls/refusals'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {writeIfUnchanged} from '@/model/data/database/writeIfUnchanged'
import type {FreeTrialOverrideRecord} from '@/model/payments/paymentRecords'

type Member = {communityId: string; userId: string}

const isNamed = ({communityId, userId}: Member) => communityId !== '' && userId !== ''

const pathOf = (member: Member) =>
  isNamed(member)
    ? databasePath`/stripe/subscriptions/freeTrialOverrides/${member.communityId}/${member.userId}`
    : ''

/** When an admin lets one member's free trial end; null when nobody has said. */
export const useFreeTrialOverrideQuery = (member: Member) => {
  const path = pathOf(member)
  return useQuery({
    enabled: path !== '',
    queryFn: async () => {
      const snapshot = await FirebaseDatabase().ref(path).once('value')
      return snapshot.val<FreeTrialOverrideRecord>()
    },
    queryKey: [path],
  })
}

/** Sets the end, in milliseconds. It shows at once, and goes back when the write is refused. */
export const useFreeTrialOverrideMutation = (member: Member) => {
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const path = pathOf(member)
  /** Undefined while nobody knows it. */
  const asRead = useRef<FreeTrialOverrideRecord | null>(undefined)
  return useMutation({
    mutationFn: (freeTrialEnd: number) =>
      writeIfUnchanged(
        '',
        {[path]: {freeTrialEnd, freeTrialNumDays: 0}},
        asRead.current === undefined ? {} : {[path]: asRead.current},
      ),
    networkMode: 'always',
    onError: (error, endTimestamp, held) => {
      logger.logError(error, 'updating free trial override', {endTimestamp})
      queryClient.setQueryData([path], held ?? null)
      // Another leader was quicker: their day shows.
      if (refusalKey(error)) void queryClient.invalidateQueries({queryKey: [path]})
    },
    onMutate: (freeTrialEnd): FreeTrialOverrideRecord | null => {
      asRead.current = queryClient.getQueryData([path])
      const held = asRead.current ?? null
      queryClient.setQueryData([path], {freeTrialEnd})
      return held
    },
  })
}
