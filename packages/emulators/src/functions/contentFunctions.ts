import {readRoles} from '../records/membership.ts'
import {readId, readText} from './callable.ts'
import type {Callables} from './callable.ts'
import {requireLeader} from './groupFunctions.ts'

export const contentFunctions: Callables = {
  /** Two roles trade places. The order stays when one of them is gone, as it does in the app. */
  'content-swapItemsOrder': (payload, call) => {
    // The page of controls reorders without a group.
    if (readText(payload, 'communityId') === '') return null
    const {groupId} = requireLeader(payload, call)
    const [itemId, otherItemId] = [readId(payload, 'itemId'), readId(payload, 'otherItemId')]
    const {database} = call.world
    const roles = readText(payload, 'contentType') === 'roles' ? readRoles(database, groupId) : []
    const item = roles.find(({id}) => id === itemId)
    const otherItem = roles.find(({id}) => id === otherItemId)
    if (!item || !otherItem) return null
    database.write({
      [`communityRoles/${groupId}/${itemId}/order`]: otherItem.order,
      [`communityRoles/${groupId}/${otherItemId}/order`]: item.order,
    })
    return null
  },
}
