import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import {compareNames, type NameKey, toNameKey} from '@/translations/nameOrder'

type Named = {fullName?: string}

/** Caches sort keys, because sorting compares each name many times. */
const nameKeys = new WeakMap<Named, NameKey>()

const getNameKey = (record: Named) => {
  let key = nameKeys.get(record)
  if (!key) nameKeys.set(record, (key = toNameKey(record.fullName)))
  return key
}

const hasName = (record: Named | null | undefined): record is Named =>
  typeof record?.fullName === 'string'

/** Sorts members with a photo first, then by name. */
export const SortCommunityMembers = (one: CommunityMemberRecord, other: CommunityMemberRecord) =>
  Number(Boolean(other.hasProfilePhoto)) - Number(Boolean(one.hasProfilePhoto)) ||
  compareNames(getNameKey(one), getNameKey(other))

/** Sorts by name, with unnamed members last. */
export const SortByFullName = (one: Named | null | undefined, other: Named | null | undefined) =>
  hasName(one) && hasName(other)
    ? compareNames(getNameKey(one), getNameKey(other))
    : Number(hasName(other)) - Number(hasName(one))

/**
 * Returns a fast sort for lists that change little: it keeps the previous result and only inserts
 * new items.
 */
export const createIncrementalSort = <Item extends object>(
  compare: (one: Item, other: Item) => number,
) => {
  let sorted: readonly Item[] = []
  return (items: readonly Item[]) => {
    const newItems = new Set(items)
    const existing = sorted.filter(item => newItems.delete(item))
    const merged: Item[] = []
    let next = 0
    for (const item of [...newItems].sort(compare)) {
      while (next < existing.length && compare(existing[next], item) <= 0)
        merged.push(existing[next++])
      merged.push(item)
    }
    return (sorted = merged.concat(existing.slice(next)))
  }
}

const lastChange = ({joinTimestamp = 0, profileUpdatedTimestamp = 0}: CommunityMemberRecord) =>
  Math.max(joinTimestamp, profileUpdatedTimestamp)

/** Sorts members by when they joined or last changed their profile, newest first. */
export const SortByLastUpdateTime = (one: CommunityMemberRecord, other: CommunityMemberRecord) =>
  lastChange(other) - lastChange(one)
