import {createSelector} from '@reduxjs/toolkit'
import {selectStripeEventPayments} from '@/model/payments/stripeSelectors'
import type {EventPaymentRecord} from '../eventRecords'
import {selectEventRsvps} from '../eventRsvps'
import {
  type EventsRootState,
  selectActiveEvent,
  selectActiveEventAttendance,
  selectActiveEventId,
} from '../eventsSelectors'

/** Selectors for the last opened event. Event pages select by id instead, because several can be open. */

const noPayments: Record<string, EventPaymentRecord> = Object.freeze({})

/** By user id. @public */
export const selectActiveEventPayments = createSelector(
  [selectStripeEventPayments, selectActiveEventId],
  (payments, eventId) => payments[eventId] ?? noPayments,
)

/** @public */
export const selectActiveEventAttendanceWithoutHosts = createSelector(
  [selectActiveEventAttendance, selectActiveEvent],
  (attendance, {hostUserIds}) =>
    Object.fromEntries(Object.entries(attendance).filter(([userId]) => !hostUserIds?.[userId])),
)

const selectRsvps = (state: EventsRootState) => selectEventRsvps(state, selectActiveEventId(state))

/** @public */
export const selectActiveEventSortedHosts = (state: EventsRootState) => selectRsvps(state).hosts
/** @public */
export const selectActiveEventGoingUserIds = (state: EventsRootState) => selectRsvps(state).going
/** @public */
export const selectActiveEventWaitListedUserIds = (state: EventsRootState) =>
  selectRsvps(state).waitlisted
/** @public */
export const selectActiveEventInvitedUserIds = (state: EventsRootState) =>
  selectRsvps(state).invited
/** @public */
export const selectActiveEventInterestedUserIds = (state: EventsRootState) =>
  selectRsvps(state).interested
/** @public */
export const selectActiveEventNotGoingUserIds = (state: EventsRootState) =>
  selectRsvps(state).notGoing
