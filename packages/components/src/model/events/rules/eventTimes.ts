import {Hosts} from '@/config/settings'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {HOUR, MINUTE} from '@/model/time/durations'
import {eventEnd, type EventRecord} from '../eventRecords'
import {generalRegistrationOpensAt} from './generalRegistrationOpensAt'

/** Zero means twelve hours, and minus one that nobody waits. */
const defaultCutoffHours = 12
const chargeImmediately = -1

/** When registrations that cost something are charged. */
export const BillingDate = (
  event: EventRecord | null | undefined,
  profile?: CommunityProfileRecord | null,
) => {
  if (!event) return new Date()
  const cutoff = event.billingCutoffHours ?? profile?.paidEventCutoffInHours
  if (cutoff === chargeImmediately) return new Date(Date.now() - HOUR)
  return new Date((event.timestamp ?? 0) - (cutoff || defaultCutoffHours) * HOUR)
}

type EventKey = {communityId?: string; eventId?: string}

export const DeepLink = ({communityId = '', eventId = ''}: EventKey) =>
  ZorviLinks.Event_Details(communityId, eventId)

/** The event's page on the web, which every build names alike. */
export const Url = (place: EventKey) => `https://${Hosts.webProduction}${DeepLink(place)}`

/** It opens half an hour before the start, and never closes. */
export const IsCheckInWindowOpen = (event: EventRecord | null | undefined) =>
  Date.now() > (event?.timestamp ?? 0) - 30 * MINUTE

export const HasEventEnded = (event: EventRecord | null | undefined, now = Date.now()) =>
  !!event && !!(event.timestamp || event.timestampEnd) && now > eventEnd(event)

/** A canceled event's stored name may say so, which the screen says in its own way. */
export const NormalizedName = (event: EventRecord | null | undefined) =>
  (event?.name ?? '').replace('[CANCELED] ', '')

/** Whether only members with priority access may register yet. */
export const PriorityAccessIsRequiredToRsvp = (
  event: Pick<
    EventRecord,
    'chosenTimes' | 'communityId' | 'createdAt' | 'priorityAccess' | 'timestamp'
  >,
) =>
  !!event.communityId &&
  event.priorityAccess?.enabled === true &&
  generalRegistrationOpensAt(event) > Date.now()
