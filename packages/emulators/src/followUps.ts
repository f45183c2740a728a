import {followChats} from './chat/followChats.ts'
import {followPages} from './content/pages.ts'
import {followWaivers} from './content/waivers.ts'
import {dropRenamedFlyers} from './events/drawFlyers.ts'
import {followAttendees} from './events/followAttendees.ts'
import {followQueues} from './events/followQueues.ts'
import {followRoleEvents, noteFormerHolders, noteGuestsByRight} from './events/followRoleEvents.ts'
import {followLeavers, followShutOut} from './events/leaveEvents.ts'
import {followMemberNumbers} from './events/memberNumbers.ts'
import {followInvites, markInvites} from './invites/inviteRecords.ts'
import {followAddresses, followForgiving} from './leaving/formerPeople.ts'
import {followLastLeavers} from './leaving/restGroup.ts'
import {followMailchimp, noteConnectors} from './mailing/mailchimp.ts'
import {followGroupPhotos} from './media/followGroupPhotos.ts'
import {followAlbums} from './media/mediaAlbums.ts'
import {
  followDevices,
  followInboxes,
  followSessions,
  forgetHidden,
  forgetLeftGroups,
  forgetNews,
  forgetSettled,
  renameNews,
} from './notifications/inbox.ts'
import {followNewMembers} from './notifications/tellOfPeople.ts'
import {followUnseenNews} from './notifications/unseenNews.ts'
import {followPayments} from './payments/followPayments.ts'
import {recordMembershipEvents} from './payments/metricEvents.ts'
import {followPayoutLinkers, notePayoutChoosers} from './payments/payoutAccounts.ts'
import {followPlanBadges} from './payments/planBadges.ts'
import {followDiscovery} from './records/discovery.ts'
import {followGroups} from './records/followGroups.ts'
import {followMemberQuestions} from './records/memberQuestions.ts'
import {followPeople} from './records/people.ts'
import {followPresence} from './records/presence.ts'
import {followPrivateAnswers} from './records/privateAnswers.ts'
import type {FollowUp, World} from './World.ts'
import {followNewcomers} from './world/sampleContacts.ts'

/** Each area adds its own here. */
const followUps: readonly FollowUp[] = [
  followPeople,
  followPrivateAnswers,
  followGroups,
  followShutOut,
  // Tells people of money that they get back: before that is done.
  followQueues,
  followPayments,
  followPlanBadges,
  followAttendees,
  followMemberNumbers,
  followLeavers,
  followRoleEvents,
  followChats,
  followDiscovery,
  followInvites,
  followNewcomers,
  followInboxes,
  forgetLeftGroups,
  // Their news of it come after those that they no longer need.
  followLastLeavers,
  forgetNews,
  forgetSettled,
  renameNews,
  forgetHidden,
  followUnseenNews,
  followDevices,
  followNewMembers,
  followPresence,
  followGroupPhotos,
  followAlbums,
  followPages,
  followWaivers,
  followMemberQuestions,
  followMailchimp,
  followPayoutLinkers,
  followForgiving,
]

const logFault = (error: unknown) => console.error('Following up a write failed', error)

/** The write stands by then: a follow-up that can't deal with it must not keep the others from theirs. */
export function followUpWrites(world: World, onFault = logFault) {
  followAddresses(world)
  followSessions(world)
  world.database.addCompanion(changes => recordMembershipEvents(world.database, changes))
  world.database.addCompanion(changes => dropRenamedFlyers(world.database, changes))
  world.database.addCompanion(changes => markInvites(world.database, changes))
  world.database.addCompanion(changes => noteFormerHolders(world.database, changes))
  world.database.addCompanion(changes => noteGuestsByRight(world.database, changes))
  world.database.addCompanion((changes, writerId) =>
    noteConnectors(world.database, changes, writerId),
  )
  world.database.addCompanion(notePayoutChoosers)
  world.database.onChange(paths => {
    for (const follow of followUps) {
      try {
        follow(world, paths)
      } catch (error) {
        onFault(error)
      }
    }
  })
}
