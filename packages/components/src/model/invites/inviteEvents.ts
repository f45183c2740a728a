import {AnalyticsEvent, type AnalyticsEventName} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import type {PersonalInvite} from './personalInvite'

const inviteLoggingParams = (invite: PersonalInvite | null | undefined) => ({
  deeplink: invite?.deeplink ?? '',
  inviteId: invite?.inviteId ?? '',
  sentBy: invite?.owner?.userId ?? '',
  source: invite?.source ?? '',
  type: invite?.type ?? '',
  ...(invite?.communityId && {communityId: invite.communityId}),
  ...(invite?.eventId && {eventId: invite.eventId}),
  ...(invite?.experiments && {experiments: JSON.stringify(invite.experiments)}),
})

const log =
  (event: AnalyticsEventName) =>
  (logger: Pick<LoggingService, 'logEvent'>, invite: PersonalInvite | null | undefined) =>
    logger.logEvent(event, inviteLoggingParams(invite))

/** Analytics events for the steps of an invitation. */
export const LogInviteCreated = log(AnalyticsEvent.InvitePersonal_Created)
export const LogInviteLoaded = log(AnalyticsEvent.InvitePersonal_Loaded)
export const LogInviteAccepted = log(AnalyticsEvent.InvitePersonal_Accepted)
export const LogInviteSuccess = log(AnalyticsEvent.InvitePersonal_Success)
