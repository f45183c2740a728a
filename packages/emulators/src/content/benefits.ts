import type {BenefitRecord} from '../../../components/src/model/content/benefitRecord.ts'
import type {Database} from '../database/Database.ts'
import {isAdmitted} from '../records/admission.ts'
import {findMember, readPermissions, readRoleMemberIds} from '../records/membership.ts'

/** As it is stored: its key and what its chat tells are added for the app. */
export type Benefit = Omit<BenefitRecord, 'benefitId' | 'lastMessageAt'> & {order?: number}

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

export const isForMember = (
  database: Database,
  owner: {communityId?: string | null; networkId?: string | null},
  userId: string,
) => audienceOf(database, owner).some(groupId => findMember(database, groupId, userId))

export const readBenefit = (database: Database, benefitId: string) =>
  database.read<Benefit>(`benefits/${benefitId}`)

const isInNetwork = (database: Database, userId: string, networkId: string) =>
  database.read(`userSettings/${userId}/networks/${networkId}`) !== null

export type Owner = {communityId?: string | null; networkId?: string | null}

/** Whoever keeps what a group has also keeps what it shares with others. */
export function mayKeep(
  database: Database,
  userId: string,
  owner: Owner,
  permission: 'benefitsWrite' | 'pagesWrite',
) {
  return audienceOf(database, owner).some(groupId => {
    const granted = readPermissions(database, groupId, userId)
    return (
      granted.admin === true ||
      (granted[permission] === true && isAdmitted(database, groupId, userId))
    )
  })
}

/** A network's pages are also kept by all of its own people. */
export const mayKeepPage = (database: Database, userId: string, page: Owner) =>
  mayKeep(database, userId, page, 'pagesWrite') ||
  (!!page.networkId && isInNetwork(database, userId, page.networkId))

/** Only a network's own people bring something new to all of its groups. */
export const mayPlace = (
  database: Database,
  userId: string,
  owner: Owner,
  permission: 'benefitsWrite' | 'pagesWrite',
) =>
  mayKeep(database, userId, owner, permission) &&
  (!owner.networkId || isInNetwork(database, userId, owner.networkId))

/** Each group has an order of its own, also for what it shares with others. */
export const placePath = (groupId: string, benefitId: string) =>
  `benefitPlaces/${groupId}/${benefitId}`

export function listBenefits(database: Database, groupId: string) {
  const places = database.read<Record<string, number>>(`benefitPlaces/${groupId}`) ?? {}
  return Object.entries(database.read<Record<string, Benefit>>('benefits') ?? {})
    .filter(([, benefit]) => audienceOf(database, benefit).includes(groupId))
    .map(([id, benefit]) => [id, {...benefit, order: places[id] ?? benefit.order ?? 0}] as const)
    .toSorted(([, left], [, right]) => left.order - right.order)
}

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
