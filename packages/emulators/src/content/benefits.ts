import type {BenefitRecord} from '../../../components/src/model/content/benefitRecord.ts'
import type {Database} from '../database/Database.ts'
import {isAdmitted} from '../records/admission.ts'
import {findMember, hasRole, readPermissions} from '../records/membership.ts'

/** A stored benefit. The API adds its id and the time of the last chat message. */
export type Benefit = Omit<BenefitRecord, 'benefitId' | 'lastMessageAt'> & {order?: number}

type Network = {communityIds?: Record<string, true>; visibleName?: string}

const readNetworkGroups = (database: Database, networkId: string) =>
  Object.keys(database.read<Network>(`networks/${networkId}`)?.communityIds ?? {})

/** Ids of the groups whose members can see content of one group, or of a network of groups. */
export const listAudienceGroups = (
  database: Database,
  {communityId, networkId}: {communityId?: string | null; networkId?: string | null},
) => {
  if (networkId) return readNetworkGroups(database, networkId)
  return communityId ? [communityId] : []
}

export const isInAudience = (
  database: Database,
  owner: {communityId?: string | null; networkId?: string | null},
  userId: string,
) => listAudienceGroups(database, owner).some(groupId => findMember(database, groupId, userId))

export const readBenefit = (database: Database, benefitId: string) =>
  database.read<Benefit>(`benefits/${benefitId}`)

const isInNetwork = (database: Database, userId: string, networkId: string) =>
  database.read(`userSettings/${userId}/networks/${networkId}`) !== null

export type ContentOwner = {communityId?: string | null; networkId?: string | null}

/** The right to edit a group's content includes what it shares with other groups of a network. */
export function canEditContent(
  database: Database,
  userId: string,
  owner: ContentOwner,
  permission: 'benefitsWrite' | 'pagesWrite',
) {
  return listAudienceGroups(database, owner).some(groupId => {
    const granted = readPermissions(database, groupId, userId)
    return (
      granted.admin === true ||
      (granted[permission] === true && isAdmitted(database, groupId, userId))
    )
  })
}

/** Pages of a network can also be edited by all users who belong to the network itself. */
export const canEditPage = (database: Database, userId: string, page: ContentOwner) =>
  canEditContent(database, userId, page, 'pagesWrite') ||
  (!!page.networkId && isInNetwork(database, userId, page.networkId))

/** Only users who belong to a network can add content to all of its groups. */
export const canAddContent = (
  database: Database,
  userId: string,
  owner: ContentOwner,
  permission: 'benefitsWrite' | 'pagesWrite',
) =>
  canEditContent(database, userId, owner, permission) &&
  (!owner.networkId || isInNetwork(database, userId, owner.networkId))

/** Path of a benefit's position in a group. Shared benefits have a separate one in each group. */
export const benefitOrderPath = (groupId: string, benefitId: string) =>
  `benefitPlaces/${groupId}/${benefitId}`

export function listBenefits(database: Database, groupId: string) {
  const orders = database.read<Record<string, number>>(`benefitPlaces/${groupId}`) ?? {}
  return Object.entries(database.read<Record<string, Benefit>>('benefits') ?? {})
    .filter(([, benefit]) => listAudienceGroups(database, benefit).includes(groupId))
    .map(([id, benefit]) => [id, {...benefit, order: orders[id] ?? benefit.order ?? 0}] as const)
    .toSorted(([, left], [, right]) => left.order - right.order)
}

/**
 * Returns the benefits that a member can see. Codes of exclusive benefits are included only for roles
 * that have access, and for editors.
 */
export function describeBenefits(database: Database, groupId: string, userId: string) {
  const holds = (benefit: Benefit) =>
    Object.keys(benefit.roleIds ?? {}).some(roleId =>
      listAudienceGroups(database, benefit).some(id => hasRole(database, id, roleId, userId)),
    )
  return listBenefits(database, groupId).map(([benefitId, {order: _order, ...benefit}]) => {
    const isOpen =
      benefit.type !== 'exclusive' ||
      holds(benefit) ||
      canEditContent(database, userId, benefit, 'benefitsWrite')
    const {code: _code, ...openDiscount} = benefit.discount ?? {}
    return {
      ...benefit,
      benefitId,
      lastMessageAt: database.read<number>(`chatActivity/${benefitId}`) ?? undefined,
      ...(!isOpen && {discount: openDiscount}),
    }
  })
}
