import {useMemo} from 'react'
import {membershipMetrics, type PaidMemberMetricsInput} from './payingMembers'

export const usePaidMemberMetrics = ({
  events,
  groupPayments,
  periodEnd,
  periodStart,
  previousPeriodStart,
}: PaidMemberMetricsInput) =>
  useMemo(
    () => membershipMetrics({events, groupPayments, periodEnd, periodStart, previousPeriodStart}),
    [events, groupPayments, periodEnd, periodStart, previousPeriodStart],
  )
