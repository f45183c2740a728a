import {useMutation, useQuery, useQueryClient} from '@tanstack/react-query'
import {useRef} from 'react'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {refusalKey} from '@/model/data/calls/refusals'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {writeIfUnchanged} from '@/model/data/database/writeIfUnchanged'
import type {FreeTrialOverrideRecord} from '@/model/payments/paymentRecords'

type Member = {communityId: string; userId: string}

const hasIds = ({communityId, userId}: Member) => communityId !== '' && userId !== ''

const getPath = (member: Member) =>
  hasIds(member)
    ? databasePath`/stripe/subscriptions/freeTrialOverrides/${member.communityId}/${member.userId}`
    : ''

/** The end that an admin has set for a member's free trial; null if none is set. */
export const useFreeTrialOverrideQuery = (member: Member) => {
  const path = getPath(member)
  return useQuery({
    enabled: path !== '',
    queryFn: async () => {
      const snapshot = await FirebaseDatabase().ref(path).once('value')
      return snapshot.val<FreeTrialOverrideRecord>()
    },
    queryKey: [path],
  })
}

/** Sets the end in ms, as an optimistic update that is undone if the write fails. */
export const useFreeTrialOverrideMutation = (member: Member) => {
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const path = getPath(member)
  /** The value before the change; undefined if it hasn't loaded. */
  const baseOverride = useRef<FreeTrialOverrideRecord | null>(undefined)
  return useMutation({
    mutationFn: (freeTrialEnd: number) =>
      writeIfUnchanged(
        '',
        {[path]: {freeTrialEnd, freeTrialNumDays: 0}},
        baseOverride.current === undefined ? {} : {[path]: baseOverride.current},
      ),
    networkMode: 'always',
    onError: (error, endTimestamp, previous) => {
      logger.logError(error, 'updating free trial override', {endTimestamp})
      queryClient.setQueryData([path], previous ?? null)
      // Another leader has changed it meanwhile.
      if (refusalKey(error)) void queryClient.invalidateQueries({queryKey: [path]})
    },
    onMutate: (freeTrialEnd): FreeTrialOverrideRecord | null => {
      baseOverride.current = queryClient.getQueryData([path])
      const previous = baseOverride.current ?? null
      queryClient.setQueryData([path], {freeTrialEnd})
      return previous
    },
  })
}
