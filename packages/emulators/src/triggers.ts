import {onChatsChanged} from './chat/chatTriggers.ts'
import {onPagesChanged} from './content/pages.ts'
import {onWaiversChanged} from './content/waivers.ts'
import {resetOutdatedFlyers} from './events/drawFlyers.ts'
import {onAttendeesChanged} from './events/attendeeTriggers.ts'
import {onWaitlistsChanged} from './events/waitlistTriggers.ts'
import {
  onRoleHoldersChanged,
  storeFormerRoleHolders,
  storeGuestsByPermission,
} from './events/roleEventTriggers.ts'
import {onMembersLeft, removeBannedAttendees} from './events/leaveEvents.ts'
import {onMetricSourcesChanged} from './events/memberMetrics.ts'
import {onInvitesChanged, markUsedInviteIds} from './invites/inviteRecords.ts'
import {registerAddressListener, onBansLifted} from './leaving/formerPeople.ts'
import {onLastMemberLeft} from './leaving/deactivateGroup.ts'
import {onMailchimpSettingsChanged, storeMailchimpConnectors} from './mailing/mailchimp.ts'
import {onGroupPhotosChanged} from './media/groupPhotoTriggers.ts'
import {onAlbumsDeleted} from './media/mediaAlbums.ts'
import {
  onDevicesChanged,
  onInboxesChanged,
  registerSessionListener,
  removeItemsOfLimitedEvents,
  removeItemsOfLeftGroups,
  removeItemsOfDeletedRecords,
  removeAnsweredInvitations,
  updateNamesInItems,
} from './notifications/inbox.ts'
import {onMembersJoined} from './notifications/notifyOfMembers.ts'
import {updateBadges} from './notifications/badges.ts'
import {onPaymentsChanged} from './payments/paymentTriggers.ts'
import {recordMembershipEvents} from './payments/metricEvents.ts'
import {onPayoutLeadersChanged, storePayoutAccountOwners} from './payments/payoutAccounts.ts'
import {onPlanBadgesChanged} from './payments/planBadges.ts'
import {onDiscoveryFeedChanged, storeOutdatedBadges} from './records/discoveryBadge.ts'
import {onGroupsChanged} from './records/groupTriggers.ts'
import {onMemberQuestionsChanged} from './records/memberQuestions.ts'
import {onProfilesChanged} from './records/people.ts'
import {onPresenceChanged} from './records/presence.ts'
import {onPrivateInfoChanged} from './records/privateAnswers.ts'
import {markChangedRoles} from './records/roleChanges.ts'
import type {DatabaseTrigger, World} from './World.ts'
import {onUsersCreated} from './samples/sampleContacts.ts'

/** They run in this order after each write. */
const triggers: readonly DatabaseTrigger[] = [
  onProfilesChanged,
  onPrivateInfoChanged,
  onGroupsChanged,
  removeBannedAttendees,
  // Notifies guests of refunds, so it runs before `onPaymentsChanged` makes them.
  onWaitlistsChanged,
  onPaymentsChanged,
  onPlanBadgesChanged,
  onAttendeesChanged,
  onMetricSourcesChanged,
  onMembersLeft,
  onRoleHoldersChanged,
  onChatsChanged,
  onDiscoveryFeedChanged,
  onInvitesChanged,
  onUsersCreated,
  onInboxesChanged,
  removeItemsOfLeftGroups,
  // Runs after outdated notifications are removed, because it adds new ones.
  onLastMemberLeft,
  removeItemsOfDeletedRecords,
  removeAnsweredInvitations,
  updateNamesInItems,
  removeItemsOfLimitedEvents,
  updateBadges,
  onDevicesChanged,
  onMembersJoined,
  onPresenceChanged,
  onGroupPhotosChanged,
  onAlbumsDeleted,
  onPagesChanged,
  onWaiversChanged,
  onMemberQuestionsChanged,
  onMailchimpSettingsChanged,
  onPayoutLeadersChanged,
  onBansLifted,
]

const logFault = (error: unknown) => console.error('A database trigger failed', error)

/** The write has succeeded when triggers run, so the others still run after one fails. */
export function registerTriggers(world: World, onFault = logFault) {
  registerAddressListener(world)
  registerSessionListener(world)
  world.database.addBeforeWriteHook(changes => recordMembershipEvents(world.database, changes))
  world.database.addBeforeWriteHook(changes => resetOutdatedFlyers(world.database, changes))
  world.database.addBeforeWriteHook(changes => markUsedInviteIds(world.database, changes))
  world.database.addBeforeWriteHook(changes => storeFormerRoleHolders(world.database, changes))
  world.database.addBeforeWriteHook(changes => storeGuestsByPermission(world.database, changes))
  world.database.addBeforeWriteHook((changes, writerId) =>
    storeMailchimpConnectors(world.database, changes, writerId),
  )
  world.database.addBeforeWriteHook(storePayoutAccountOwners)
  world.database.addBeforeWriteHook(changes => storeOutdatedBadges(world.database, changes))
  world.database.addBeforeWriteHook(changes => markChangedRoles(world.database, changes))
  world.database.onChange(paths => {
    for (const trigger of triggers) {
      try {
        trigger(world, paths)
      } catch (error) {
        onFault(error)
      }
    }
  })
}
