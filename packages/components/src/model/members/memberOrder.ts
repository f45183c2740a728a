import {NormalizeForSearch} from '../../translations/textHelpers'
import type {CommunityMemberRecord} from '../groups/communityRecords'

type Named = {fullName?: string}

/** In plain names the letters and digits alone decide. */
type SearchName = {isPlain: boolean; text: string}

let collator: Intl.Collator | undefined
let lettersDecide = false

/** Phones take long to ask for their language's order, which few names need. */
const compareNames = (one: SearchName, other: SearchName) => {
  if (!collator) {
    collator = new Intl.Collator()
    lettersDecide = /^(en|ja)\b/.test(collator.resolvedOptions().locale)
  }
  return lettersDecide && one.isPlain && other.isPlain
    ? Number(one.text > other.text) - Number(one.text < other.text)
    : collator.compare(one.text, other.text)
}

/** A sort asks for the same name many times. */
const searchNames = new WeakMap<Named, SearchName>()

const searchName = (record: Named) => {
  let name = searchNames.get(record)
  if (!name) {
    const text = NormalizeForSearch(record.fullName)
    searchNames.set(record, (name = {isPlain: /^[a-z0-9 ]*$/.test(text), text}))
  }
  return name
}

const lastName = {isPlain: true, text: 'zzzzzzzzzzzzz'}

const searchNameOrLast = (record: Named | null | undefined) =>
  typeof record?.fullName === 'string' ? searchName(record) : lastName

/** Those with a photo first. */
export const SortCommunityMembers = (one: CommunityMemberRecord, other: CommunityMemberRecord) =>
  Number(Boolean(other.hasProfilePhoto)) - Number(Boolean(one.hasProfilePhoto)) ||
  compareNames(searchName(one), searchName(other))

/** Those without a name last. */
export const SortByFullName = (one: Named | null | undefined, other: Named | null | undefined) =>
  compareNames(searchNameOrLast(one), searchNameOrLast(other))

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
