import {listBenefits, canEditContent, benefitOrderPath} from '../content/benefits.ts'
import {FunctionError} from '../FunctionError.ts'
import {readRoles} from '../records/membership.ts'
import {readId, readText, requirePerson} from './callable.ts'
import type {Call, Callables, Payload} from './callable.ts'
import {requireGroup, requireLeader} from './groups/requireGroup.ts'

type OrderedItem = {id: string; order?: number; path: string}

function readRoleOrder(payload: Payload, call: Call): OrderedItem[] {
  const {groupId} = requireLeader(payload, call)
  return readRoles(call.world.database, groupId).map(({id, order}) => ({
    id,
    order,
    path: `communityRoles/${groupId}/${id}/order`,
  }))
}

function readBenefitOrder(payload: Payload, call: Call): OrderedItem[] {
  const {userId} = requirePerson(call)
  const {groupId} = requireGroup(payload, call)
  const {database} = call.world
  if (!canEditContent(database, userId, {communityId: groupId}, 'benefitsWrite')) {
    throw new FunctionError('permission-denied', 'Only for users who can edit benefits')
  }
  return listBenefits(database, groupId).map(([id], index) => ({
    id,
    order: index + 1,
    path: benefitOrderPath(groupId, id),
  }))
}

export const contentFunctions = {
  /** Swaps the positions of two items. Does nothing if one of them was deleted. */
  'content-swapItemsOrder': (payload, call) => {
    // The component gallery sends no group.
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
