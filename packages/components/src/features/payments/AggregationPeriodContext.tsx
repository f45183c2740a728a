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
/** Only `aggregationPeriod` is used. Dates and label are derived from it. */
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
  // Updates the label when the language changes.
  useTranslation()
  const [aggregationPeriod, setAggregationPeriod] = useState(initialPeriod)
  const [focusedAt, setFocusedAt] = useState(Date.now)
  const now = Math.max(focusedAt, useToday())
  // Updates relative periods such as "last 4 weeks" when the user returns to the screen.
  useFocusEffect(
    useCallback(
      () => setFocusedAt(previous => (Date.now() - previous < MINUTE ? previous : Date.now())),
      [],
    ),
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
