import {deleteRemainsOfMessages} from './chat/deleteMessage.ts'
import {deleteUnfinishedFlyers} from './events/drawFlyers.ts'
import {removeOutsidersFromRoleEvents} from './events/saveEvent.ts'
import {publishWaitingPhotos} from './media/groupPhotoTriggers.ts'
import {hideUnaskedAnswers} from './records/privateAnswers.ts'
import {deactivateLeaderlessGroups} from './leaving/deactivateGroup.ts'
import {migrateInitiationFees} from './payments/migrateInitiationFees.ts'
import {runTasks} from './runTasks.ts'
import type {World} from './World.ts'

/**
 * What an earlier run has kept, as this one expects it, and what its end broke off. All of it runs at
 * each start, also over what it has already done.
 */
const migrations: readonly ((world: World) => void)[] = [
  ({accounts}) => accounts.removeUnverifiedEmails(),
  removeOutsidersFromRoleEvents,
  deleteRemainsOfMessages,
  deleteUnfinishedFlyers,
  hideUnaskedAnswers,
  publishWaitingPhotos,
  deactivateLeaderlessGroups,
  migrateInitiationFees,
]

export const runMigrations = (world: World) => runTasks(world, migrations)
