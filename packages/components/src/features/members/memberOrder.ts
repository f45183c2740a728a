import type {CommunityMemberRecord} from '../groups/communityRecords'
import {NormalizeForSearch} from '../store/textHelpers'

type Named = {fullName?: string}

let collator: Intl.Collator | undefined
const compareNames = (one: string, other: string) =>
  (collator ??= new Intl.Collator()).compare(one, other)

/** A sort asks for the same name many times. */
const searchNames = new WeakMap<Named, string>()

const searchName = (record: Named) => {
  let name = searchNames.get(record)
  if (name === undefined) {
    name = NormalizeForSearch(record.fullName)
    searchNames.set(record, name)
  }
  return name
}

const lastName = 'zzzzzzzzzzzzz'

const searchNameOrLast = (record: Named | null | undefined) =>
  typeof record?.fullName === 'string' ? searchName(record) : lastName

/** Those with a photo first. */
export const SortCommunityMembers = (one: CommunityMemberRecord, other: CommunityMemberRecord) =>
  Number(Boolean(other.hasProfilePhoto)) - Number(Boolean(one.hasProfilePhoto)) ||
  compareNames(searchName(one), searchName(other))

/** Those without a name last. */
export const SortByFullName = (one: Named | null | undefined, other: Named | null | undefined) =>
  compareNames(searchNameOrLast(one), searchNameOrLast(other))

const lastChange = ({joinTimestamp = 0, profileUpdatedTimestamp = 0}: CommunityMemberRecord) =>
  Math.max(joinTimestamp, profileUpdatedTimestamp)

/** Those who joined or changed their profile last first. */
export const SortByLastUpdateTime = (one: CommunityMemberRecord, other: CommunityMemberRecord) =>
  lastChange(other) - lastChange(one)
