import {useZorviConfig} from '../../config/ZorviConfigContext'
import {AnalyticsEvent} from '../analytics/AnalyticsEvent'
import type {LoggingService} from '../analytics/LoggingService'
import {databasePath} from '../data/databasePath'
import {FirebaseDatabase} from '../data/FirebaseDatabase'
import type {CommunityProfileRecord} from '../groups/communityProfileRecord'
import {ZorviLinks} from '../navigation/ZorviLinks'

/** What the screens of groups need of invitations until their area lands. */
export type PersonalInvite = {
  communityId?: string
  /** Where the invited person is led. */
  deeplink?: string
  eventId?: string
  experiments?: Record<string, unknown>
  inviteId?: string
  membership?: {
    freeTrialDurationDays?: number
    freeTrialEnd?: number
    membershipTierId?: string
  }
  owner?: {name?: string; userId?: string}
  roleId?: string
  source?: string
  /** "personal" and "role" are meant for one person; others are links that anybody may pass on. */
  type?: string
}

const loggingProperties = (invite: PersonalInvite) => ({
  deeplink: invite.deeplink ?? '',
  inviteId: invite.inviteId ?? '',
  sentBy: invite.owner?.userId ?? '',
  source: invite.source ?? '',
  type: invite.type ?? '',
  ...(invite.communityId && {communityId: invite.communityId}),
  ...(invite.eventId && {eventId: invite.eventId}),
  ...(invite.experiments && {experiments: JSON.stringify(invite.experiments)}),
})

export const LogInviteAccepted = (logger: LoggingService, invite: PersonalInvite) =>
  logger.logEvent(AnalyticsEvent.InvitePersonal_Accepted, loggingProperties(invite))
export const LogInviteSuccess = (logger: LoggingService, invite: PersonalInvite) =>
  logger.logEvent(AnalyticsEvent.InvitePersonal_Success, loggingProperties(invite))

export const InvitesFirebase = {
  /** Without an id the path would be that of all the person's invitations. */
  DeclinePersonalInvite: async (userId: string, inviteId: string) => {
    await FirebaseDatabase()
      .ref(databasePath`/userSettings/${userId}/personalInviteIds/${inviteId}`)
      .set(null)
  },
}

/** Opens the person's own invitation to a group whose page they came to. */
export const RedirectToPersonalInvite = (_group: {communityId: string}) => null
/** The paid membership that an invitation brings. */
export const PersonalInvitePreview = (_props: {invite: PersonalInvite | undefined}) => null

const noContacts: {data?: {users?: {userId: string}[]}} = Object.freeze({})
/** Which of the person's contacts belong to a group. */
export const useMyContactsByGroupQuery = (_query: {communityId: string; enabled: boolean}) =>
  noContacts

/** Waits for the invitations area: in place of an invite of one's own, the group's address. */
export const usePersonalInviteLink = ({
  communityProfile,
}: {
  communityProfile: CommunityProfileRecord | null
  roleId?: string
  source: string
}) => {
  const {WEB_APP_DOMAIN} = useZorviConfig()
  const communityId = communityProfile?.communityId
  return {
    generateLink: async () => undefined,
    inviteLink: communityId ? WEB_APP_DOMAIN + ZorviLinks.GroupPage(communityId) : '',
    saveInvite: async (_type: string) => undefined,
  }
}
