import {followChats} from '../chat/followChats.ts'
import type {Path} from '../database/Database.ts'
import {followPages} from '../content/pages.ts'
import {followWaivers} from '../content/waivers.ts'
import {followMailchimp} from '../mailing/mailchimp.ts'
import {followGroupPhotos} from '../media/followGroupPhotos.ts'
import {followDevices, followInboxes} from '../notifications/inbox.ts'
import {followNewMembers} from '../notifications/tellOfPeople.ts'
import {followUnseenNews} from '../notifications/unseenNews.ts'
import {followPayments} from '../payments/followPayments.ts'
import {recordMembershipEvents} from '../payments/metricEvents.ts'
import type {World} from '../World.ts'
import {followAttendees} from '../events/followAttendees.ts'
import {followInvites} from '../invites/inviteRecords.ts'
import {followDiscovery} from './discovery.ts'
import {followNewcomers} from '../world/sampleContacts.ts'
import {followGroups} from './groups.ts'
import {followMemberQuestions} from './memberQuestions.ts'
import {followPeople} from './people.ts'

/** Keeps the copies of a record in step after a write, whoever wrote. */
export type FollowUp = (world: World, paths: readonly Path[]) => void

/** Each area adds its own here. */
const followUps: readonly FollowUp[] = [
  followPeople,
  followGroups,
  followPayments,
  followAttendees,
  followChats,
  followDiscovery,
  followInvites,
  followNewcomers,
  followInboxes,
  followUnseenNews,
  followDevices,
  followNewMembers,
  followGroupPhotos,
  followPages,
  followWaivers,
  followMemberQuestions,
  followMailchimp,
]

export function followUpWrites(world: World) {
  world.database.addCompanion(changes => recordMembershipEvents(world.database, changes))
  world.database.onChange(paths => {
    for (const follow of followUps) follow(world, paths)
  })
}
