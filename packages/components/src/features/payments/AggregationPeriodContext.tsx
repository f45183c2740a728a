import {useFocusEffect} from '@react-navigation/native'
import {createContext, type ReactNode, useCallback, useState} from 'react'
import {
  AggregationPeriod,
  type AggregationPeriodDates,
  getAggregationPeriodDates,
  getAggregationPeriodLabel,
} from '@/model/admin/metrics/aggregationPeriods'
import {MINUTE} from '@/model/time/durations'
import {useToday} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'

type AggregationPeriodState = AggregationPeriodDates & {
  aggregationPeriod: AggregationPeriod
  periodLabel: string
}
/** Whoever sets a state chooses its period; dates and label follow. */
type SetAggregationPeriodState = (state: AggregationPeriodState) => void

/** Without a provider, the period is all time. */
export const AggregationPeriodContext = createContext<
  readonly [AggregationPeriodState, SetAggregationPeriodState]
>([
  {
    ...getAggregationPeriodDates(AggregationPeriod.NONE),
    aggregationPeriod: AggregationPeriod.NONE,
    periodLabel: 'none',
  },
  () => undefined,
])

export function AggregationPeriodContextProvider({
  children,
  initialPeriod,
}: {
  children: ReactNode
  initialPeriod: AggregationPeriod
}) {
  // For the label, which follows the language of the app.
  useTranslation()
  const [aggregationPeriod, setAggregationPeriod] = useState(initialPeriod)
  const [seenAt, setSeenAt] = useState(Date.now)
  const now = Math.max(seenAt, useToday())
  // "Last 4 weeks" of a screen that was left open yesterday begins a day later.
  useFocusEffect(
    useCallback(() => setSeenAt(held => (Date.now() - held < MINUTE ? held : Date.now())), []),
  )
  const state = {
    ...getAggregationPeriodDates(aggregationPeriod, now),
    aggregationPeriod,
    periodLabel: getAggregationPeriodLabel(aggregationPeriod),
  }
  const setState = (chosen: AggregationPeriodState) =>
    setAggregationPeriod(chosen.aggregationPeriod)
  return <AggregationPeriodContext value={[state, setState]}>{children}</AggregationPeriodContext>
}
