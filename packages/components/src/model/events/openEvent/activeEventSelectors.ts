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

/** What is known of the event that was opened last; a page about one event reads by its id instead. */

const noPayments: Record<string, EventPaymentRecord> = Object.freeze({})

/** By user id. */
export const selectActiveEventPayments = createSelector(
  [selectStripeEventPayments, selectActiveEventId],
  (payments, eventId) => payments[eventId] ?? noPayments,
)

export const selectActiveEventAttendanceWithoutHosts = createSelector(
  [selectActiveEventAttendance, selectActiveEvent],
  (attendance, {hostUserIds}) =>
    Object.fromEntries(Object.entries(attendance).filter(([userId]) => !hostUserIds?.[userId])),
)

const selectRsvps = (state: EventsRootState) => selectEventRsvps(state, selectActiveEventId(state))

export const selectActiveEventSortedHosts = (state: EventsRootState) => selectRsvps(state).hosts
export const selectActiveEventGoingUserIds = (state: EventsRootState) => selectRsvps(state).going
export const selectActiveEventWaitListedUserIds = (state: EventsRootState) =>
  selectRsvps(state).waitlisted
export const selectActiveEventInvitedUserIds = (state: EventsRootState) =>
  selectRsvps(state).invited
export const selectActiveEventInterestedUserIds = (state: EventsRootState) =>
  selectRsvps(state).interested
export const selectActiveEventNotGoingUserIds = (state: EventsRootState) =>
  selectRsvps(state).notGoing
