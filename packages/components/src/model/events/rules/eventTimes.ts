import {Hosts} from '@/config/settings'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {HOUR, MINUTE} from '@/model/time/durations'
import {defaultCutoffHours, eventEnd, type EventRecord} from '../eventRecords'
import {generalRegistrationOpensAt} from './generalRegistrationOpensAt'

const chargeImmediately = -1

/** When paid registrations are charged. */
export const BillingDate = (
  event: EventRecord | null | undefined,
  profile?: CommunityProfileRecord | null,
) => {
  if (!event) return new Date()
  const cutoff = event.billingCutoffHours ?? profile?.paidEventCutoffInHours
  if (cutoff === chargeImmediately) return new Date(Date.now() - HOUR)
  // A cutoff of 0 also means the default.
  return new Date((event.timestamp ?? 0) - (cutoff || defaultCutoffHours) * HOUR)
}

type EventKey = {communityId?: string; eventId?: string}

export const DeepLink = ({communityId = '', eventId = ''}: EventKey) =>
  ZorviLinks.Event_Details(communityId, eventId)

/** The event's page on the production website, in all build variants. */
export const Url = (event: EventKey) => `https://${Hosts.webProduction}${DeepLink(event)}`

/** Check-in opens half an hour before the start and never closes. */
export const IsCheckInWindowOpen = (event: EventRecord | null | undefined) =>
  Date.now() > (event?.timestamp ?? 0) - 30 * MINUTE

export const HasEventEnded = (event: EventRecord | null | undefined, now = Date.now()) =>
  !!event && !!(event.timestamp || event.timestampEnd) && now > eventEnd(event)

/**
 * Removes the prefix that some canceled events have in their stored name. Screens show the status separately.
 */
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
