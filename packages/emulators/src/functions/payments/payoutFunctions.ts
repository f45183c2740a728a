import {FunctionError} from '../../FunctionError.ts'
import {findGroupOfAccount, mirrorAccount} from '../../payments/payoutAccounts.ts'
import {readPlatformFee} from '../../payments/platformFee.ts'
import {createLogin, readConnectedAccount} from '../../payments/provider/connect.ts'
import {readId} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireLeader} from '../groups/requireGroup.ts'

/** Members can read the id of their group's account; only leaders get any further with it. */
function requireAccount(payload: Payload, call: Call) {
  const {database} = call.world
  const accountId = readId(payload, 'accountId')
  const communityId = findGroupOfAccount(database, accountId)
  if (!communityId || !readConnectedAccount(database, accountId)) {
    throw new FunctionError('not-found', 'No group is paid through this account')
  }
  requireLeader({communityId}, call)
  return accountId
}

export const payoutFunctions = {
  'stripe-accountDashboardLink': (payload, call) =>
    `${call.world.origin}/express/login/${createLogin(call.world.database, requireAccount(payload, call))}`,

  'stripe-syncAccount': (payload, call) => {
    mirrorAccount(call.world.database, requireAccount(payload, call))
    return null
  },

  'stripe-zorviPlatformFee': (payload, call) => {
    const {groupId} = requireLeader(payload, call)
    return readPlatformFee(call.world.database, groupId)
  },
} satisfies Callables
