import type {LoggingService} from '@/model/analytics/LoggingService'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {readWhileConnected, writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {withTimeout} from '@/model/time/withTimeout'
import {LogInviteCreated} from './inviteEvents'
import type {PersonalInvite} from './personalInvite'

type NewInvite = {
  admin?: boolean
  communityId?: string
  deepLink?: string
  eventId?: string
  experiments?: Record<string, string>
  inviteId: string
  membershipTierId?: string
  profilePictureUrl: string
  roleId?: string
  source: string
  type: string
  userId: string
  userName: string
}

const reference = (inviteId: string) =>
  FirebaseDatabase().ref(databasePath`/invites/personal/${inviteId}`)

/** In milliseconds. */
const requestTimeout = 5000

export const InvitesFirebase = {
  /** Rejects if the record can't be stored, because its link wouldn't work. */
  CreatePersonalInvite: async (
    invite: NewInvite,
    logger: Pick<LoggingService, 'logError' | 'logEvent'>,
  ) => {
    const {communityId = '', experiments = {}, inviteId, membershipTierId, roleId} = invite
    const record: PersonalInvite = {
      admin: invite.admin ?? false,
      creationTimestamp: Date.now(),
      deeplink: invite.deepLink || ZorviLinks.GroupPage(communityId),
      owner: {
        name: invite.userName,
        profilePictureUrl: invite.profilePictureUrl,
        userId: invite.userId,
      },
      source: invite.source,
      type: invite.type,
      ...(communityId && {communityId}),
      ...(invite.eventId && {eventId: invite.eventId}),
      ...(Object.keys(experiments).length > 0 && {experiments}),
      ...(membershipTierId && {membership: {membershipTierId}}),
      ...(roleId && {roleId}),
    }
    LogInviteCreated(logger, {...record, inviteId})
    try {
      await writeWhileConnected(() => withTimeout(reference(inviteId).set(record), requestTimeout))
    } catch (error) {
      logger.logError(error, 'error storing inviteId', {inviteId, source: invite.source})
      throw error
    }
  },

  /** `databasePath` rejects an empty id, which would delete all of the user's invitations. */
  DeclinePersonalInvite: async (userId: string, inviteId: string) => {
    const path = databasePath`/userSettings/${userId}/personalInviteIds/${inviteId}`
    await writeWhileConnected(() =>
      withTimeout(FirebaseDatabase().ref(path).set(null), requestTimeout),
    )
  },

  LoadPersonalInvite: async (inviteId: string) => {
    const snapshot = await readWhileConnected(() => reference(inviteId).once('value'))
    return snapshot.val<PersonalInvite>()
  },
}
