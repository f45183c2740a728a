import {deleteRemainsOfMessages} from './chat/deleteMessage.ts'
import {resetUnfinishedFlyers} from './events/drawFlyers.ts'
import {removeOutsidersFromRoleEvents, separateCollabInvites} from './events/saveEvent.ts'
import {publishPendingPhotos} from './media/groupPhotoTriggers.ts'
import {hideUnaskedAnswers} from './records/privateAnswers.ts'
import {deactivateLeaderlessGroups} from './leaving/deactivateGroup.ts'
import {migrateInitiationFees} from './payments/migrateInitiationFees.ts'
import {runTasks} from './runTasks.ts'
import type {World} from './World.ts'

/**
 * Updates data that earlier versions stored, and completes work that the end of the process interrupted. All
 * migrations run at each start, so they have to be idempotent.
 */
const migrations: readonly ((world: World) => void)[] = [
  ({accounts}) => accounts.removeUnverifiedEmails(),
  separateCollabInvites,
  removeOutsidersFromRoleEvents,
  deleteRemainsOfMessages,
  resetUnfinishedFlyers,
  hideUnaskedAnswers,
  publishPendingPhotos,
  deactivateLeaderlessGroups,
  migrateInitiationFees,
]

export const runMigrations = (world: World) => runTasks(world, migrations)
