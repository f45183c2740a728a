import type {Database} from '../database/Database.ts'
import {readPermissions, readRoleMemberIds} from '../records/membership.ts'

export type Benefit = {
  communityId?: string | null
  description?: string | null
  discount?: {code?: string; description?: string} | null
  imageUrl?: string | null
  name?: string
  networkId?: string | null
  order?: number
  roleIds?: Record<string, true> | null
  type?: string | null
  url?: string
}

type Network = {communityIds?: Record<string, true>; visibleName?: string}

const groupsOfNetwork = (database: Database, networkId: string) =>
  Object.keys(database.read<Network>(`networks/${networkId}`)?.communityIds ?? {})

/** The groups whose members see something that belongs to one group or to a network of them. */
export const audienceOf = (
  database: Database,
  {communityId, networkId}: {communityId?: string | null; networkId?: string | null},
) => {
  if (networkId) return groupsOfNetwork(database, networkId)
  return communityId ? [communityId] : []
}

export const readBenefit = (database: Database, benefitId: string) =>
  database.read<Benefit>(`benefits/${benefitId}`)

const isInNetwork = (database: Database, userId: string, networkId: string) =>
  database.read(`userSettings/${userId}/networks/${networkId}`) !== null

/** Holders of the right in the group; for a network, its own people who hold it in one of its groups. */
export function mayKeep(
  database: Database,
  userId: string,
  owner: {communityId?: string | null; networkId?: string | null},
  permission: 'benefitsWrite' | 'pagesWrite',
) {
  const holdsIn = (groupId: string) => {
    const granted = readPermissions(database, groupId, userId)
    return granted.admin === true || granted[permission] === true
  }
  if (owner.networkId && !isInNetwork(database, userId, owner.networkId)) return false
  return audienceOf(database, owner).some(holdsIn)
}

export const listBenefits = (database: Database, groupId: string) =>
  Object.entries(database.read<Record<string, Benefit>>('benefits') ?? {})
    .filter(([, benefit]) => audienceOf(database, benefit).includes(groupId))
    .toSorted(([, left], [, right]) => (left.order ?? 0) - (right.order ?? 0))

/** A group's benefits as one member sees them: codes of exclusive ones only with a role that has them. */
export function describeBenefits(database: Database, groupId: string, userId: string) {
  const holds = (benefit: Benefit) =>
    Object.keys(benefit.roleIds ?? {}).some(
      roleId =>
        benefit.communityId &&
        readRoleMemberIds(database, benefit.communityId, roleId).includes(userId),
    )
  return listBenefits(database, groupId).map(([benefitId, {order: _order, ...benefit}]) => {
    const isOpen =
      benefit.type !== 'exclusive' ||
      holds(benefit) ||
      mayKeep(database, userId, benefit, 'benefitsWrite')
    const {code: _code, ...openDiscount} = benefit.discount ?? {}
    return {
      ...benefit,
      benefitId,
      lastMessageAt: database.read<number>(`chatActivity/${benefitId}`) ?? undefined,
      ...(!isOpen && {discount: openDiscount}),
    }
  })
}
