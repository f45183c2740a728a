import {forgetBuried} from './chat/buryMessage.ts'
import {forgetUndrawnFlyers} from './events/drawFlyers.ts'
import {closeRestricted} from './events/saveEvent.ts'
import {publishWaitingPhotos} from './media/followGroupPhotos.ts'
import {hideUnaskedAnswers} from './records/privateAnswers.ts'
import {restLeaderlessGroups} from './leaving/restGroup.ts'
import {settleOldFees} from './payments/settleOldFees.ts'
import {runTasks} from './runTasks.ts'
import type {World} from './World.ts'

/**
 * What an earlier run has kept, as this one expects it, and what its end broke off. All of it runs at
 * each start, also over what it has already done.
 */
const updates: readonly ((world: World) => void)[] = [
  ({accounts}) => accounts.forgetUnprovenAddresses(),
  closeRestricted,
  forgetBuried,
  forgetUndrawnFlyers,
  hideUnaskedAnswers,
  publishWaitingPhotos,
  restLeaderlessGroups,
  settleOldFees,
]

export const bringUpToDate = (world: World) => runTasks(world, updates)
