import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import {compareNames, type NameKey, toNameKey} from '@/translations/nameOrder'

type Named = {fullName?: string}

/** A sort asks for the same name many times. */
const nameKeys = new WeakMap<Named, NameKey>()

const keyOf = (record: Named) => {
  let key = nameKeys.get(record)
  if (!key) nameKeys.set(record, (key = toNameKey(record.fullName)))
  return key
}

const hasName = (record: Named | null | undefined): record is Named =>
  typeof record?.fullName === 'string'

/** Those with a photo first. */
export const SortCommunityMembers = (one: CommunityMemberRecord, other: CommunityMemberRecord) =>
  Number(Boolean(other.hasProfilePhoto)) - Number(Boolean(one.hasProfilePhoto)) ||
  compareNames(keyOf(one), keyOf(other))

/** Those without a name last. */
export const SortByFullName = (one: Named | null | undefined, other: Named | null | undefined) =>
  hasName(one) && hasName(other)
    ? compareNames(keyOf(one), keyOf(other))
    : Number(hasName(other)) - Number(hasName(one))

/** Sorts a list that changes little: after the first time only what is new looks for its place. */
export const createSteadySort = <Item extends object>(
  compare: (one: Item, other: Item) => number,
) => {
  let sorted: readonly Item[] = []
  return (items: readonly Item[]) => {
    const news = new Set(items)
    const kept = sorted.filter(item => news.delete(item))
    const merged: Item[] = []
    let next = 0
    for (const item of [...news].sort(compare)) {
      while (next < kept.length && compare(kept[next], item) <= 0) merged.push(kept[next++])
      merged.push(item)
    }
    return (sorted = merged.concat(kept.slice(next)))
  }
}

const lastChange = ({joinTimestamp = 0, profileUpdatedTimestamp = 0}: CommunityMemberRecord) =>
  Math.max(joinTimestamp, profileUpdatedTimestamp)

/** Those who joined or changed their profile last first. */
export const SortByLastUpdateTime = (one: CommunityMemberRecord, other: CommunityMemberRecord) =>
  lastChange(other) - lastChange(one)
