import {FunctionError} from '../../FunctionError.ts'
import {findGroupOfAccount, onPayoutAccountChanged} from '../../payments/payoutAccounts.ts'
import {readPlatformFee} from '../../payments/platformFee.ts'
import {createLogin, readConnectedAccount} from '../../payments/provider/connect.ts'
import {readId, requirePerson} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireLeader} from '../groups/requireGroup.ts'

/** Members can read the id of their group's payout account, but only leaders can use it. */
function requireAccount(payload: Payload, call: Call) {
  const {database} = call.world
  const accountId = readId(payload, 'accountId')
  const communityId = findGroupOfAccount(database, accountId)
  if (!communityId || !readConnectedAccount(database, accountId)) {
    throw new FunctionError('not-found', 'No group uses this payout account')
  }
  requireLeader({communityId}, call)
  return accountId
}

export const payoutFunctions = {
  'stripe-accountDashboardLink': (payload, call) => {
    const {database, origin} = call.world
    const {userId} = requirePerson(call)
    const login = createLogin(database, {accountId: requireAccount(payload, call), userId})
    return `${origin}/express/login/${login}`
  },

  'stripe-syncAccount': (payload, call) => {
    onPayoutAccountChanged(call.world, requireAccount(payload, call))
    return null
  },

  'stripe-zorviPlatformFee': (payload, call) => {
    const {groupId} = requireLeader(payload, call)
    return readPlatformFee(call.world.database, groupId)
  },
} satisfies Callables
