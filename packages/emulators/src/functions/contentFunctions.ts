import {listBenefits, mayKeep, placePath} from '../content/benefits.ts'
import {FunctionError} from '../FunctionError.ts'
import {readRoles} from '../records/membership.ts'
import {readId, readText, requirePerson} from './callable.ts'
import type {Call, Callables, Payload} from './callable.ts'
import {requireGroup, requireLeader} from './groups/requireGroup.ts'

type Ordered = {id: string; order?: number; path: string}

function readRoleOrder(payload: Payload, call: Call): Ordered[] {
  const {groupId} = requireLeader(payload, call)
  return readRoles(call.world.database, groupId).map(({id, order}) => ({
    id,
    order,
    path: `communityRoles/${groupId}/${id}/order`,
  }))
}

function readBenefitOrder(payload: Payload, call: Call): Ordered[] {
  const {userId} = requirePerson(call)
  const {groupId} = requireGroup(payload, call)
  const {database} = call.world
  if (!mayKeep(database, userId, {communityId: groupId}, 'benefitsWrite')) {
    throw new FunctionError('permission-denied', 'Only for those who keep the benefits')
  }
  return listBenefits(database, groupId).map(([id], index) => ({
    id,
    order: index + 1,
    path: placePath(groupId, id),
  }))
}

export const contentFunctions = {
  /** Two items trade places. The order stays when one of them is gone, as it does in the app. */
  'content-swapItemsOrder': (payload, call) => {
    // The page of controls reorders without a group.
    if (readText(payload, 'communityId') === '') return null
    const [itemId, otherItemId] = [readId(payload, 'itemId'), readId(payload, 'otherItemId')]
    const read = readText(payload, 'contentType') === 'benefits' ? readBenefitOrder : readRoleOrder
    const items = read(payload, call)
    const item = items.find(({id}) => id === itemId)
    const otherItem = items.find(({id}) => id === otherItemId)
    if (!item || !otherItem) return null
    call.world.database.write({
      ...Object.fromEntries(items.map(({order, path}) => [path, order])),
      [item.path]: otherItem.order,
      [otherItem.path]: item.order,
    })
    return null
  },
} satisfies Callables
