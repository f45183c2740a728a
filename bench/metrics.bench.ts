/*
 * Counts how much text the store writes when one more membership event arrives, with 200 and with
 * 20,000 events already held. It counts characters instead of time, so the speed of the machine
 * doesn't matter. The ratio shows whether the write grows with the stored list.
 */
import {combineReducers} from '@reduxjs/toolkit'
import {
  CommunityAdminMetricEventsLoaded,
  OneCommunityAdminMetricEventLoaded,
} from '../packages/components/src/model/admin/groupSettingsActions.ts'
import {GroupSettingsReducer} from '../packages/components/src/model/admin/groupSettingsSlice.ts'
import type {GroupMetricEvent} from '../packages/components/src/model/admin/metrics/GroupMetricEvent.ts'
import {openStore} from './openStore.ts'
import type {Ratio} from './ratio.ts'

/**
 * The padding makes the ids sort like their numbers: event-000200 comes before event-020000.
 */
const eventAt = (index: number): GroupMetricEvent => ({
  id: `event-${String(index).padStart(6, '0')}`,
  timestamp: 1_790_000_000_000 + index,
  type: 'paidMembershipStarted',
  userId: `user-${index % 500}`,
})

/** Number of characters written to device storage after one membership event. */
const measureEvent = async (heldCount: number) => {
  let characters = 0
  const {dispatch, flush} = await openStore(
    combineReducers({groupSettings: GroupSettingsReducer}),
    {
      onWrite: text => {
        characters += text.length
      },
    },
  )
  const storedEvents = Array.from({length: heldCount}, (_, index) => eventAt(index))
  const events = Object.fromEntries(storedEvents.map(event => [event.id, event]))
  dispatch(CommunityAdminMetricEventsLoaded({communityId: 'run', events}))
  await flush()
  // Has to follow the flush, or writing the held events would be counted as well.
  characters = 0
  // With 200 held events, numbered 0 to 199, the new one gets number 200, so it is an addition and
  // not a replacement.
  dispatch(OneCommunityAdminMetricEventLoaded({communityId: 'run', event: eventAt(heldCount)}))
  await flush()
  return characters
}

export const count = async (): Promise<Ratio[]> => {
  const [few, many] = [await measureEvent(200), await measureEvent(20_000)]
  return [
    {
      atMost: 1.5,
      detail: `${many} characters compared to ${few}`,
      ratio: many / few,
      label: 'Text stored for a membership event, with 20,000 stored events compared to 200',
    },
  ]
}
