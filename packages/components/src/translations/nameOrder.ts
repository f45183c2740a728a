import {NormalizeForSearch} from './textHelpers'
import {TranslationEngine} from './TranslationEngine'

/** A normalized name for sorting. Plain names have only unaccented letters, digits and spaces. */
export type NameKey = {isPlain: boolean; text: string}

const toKey = (searchName: string): NameKey => ({
  isPlain: /^[a-z0-9 ]*$/.test(searchName),
  text: searchName,
})

export const toNameKey = (name: string | null | undefined) => toKey(NormalizeForSearch(name))

type Order = {collator: Intl.Collator; language: string | undefined; comparesByCode: boolean}

let order: Order | undefined

/** Cached, because creating an `Intl.Collator` is slow. */
const getOrder = () => {
  const {language} = TranslationEngine
  if (!order || order.language !== language) {
    const collator = new Intl.Collator(language)
    const comparesByCode = /^(en|ja)\b/.test(collator.resolvedOptions().locale)
    order = {collator, language, comparesByCode}
  }
  return order
}

/** Compares plain names by character code, because `Intl.Collator` is slow on phones. */
export const compareNames = (one: NameKey, other: NameKey) => {
  const {collator, comparesByCode: lettersDecide} = getOrder()
  return lettersDecide && one.isPlain && other.isPlain
    ? Number(one.text > other.text) - Number(one.text < other.text)
    : collator.compare(one.text, other.text)
}

/** For lists that already have each item's name normalized by `NormalizeForSearch`. */
export const sortBySearchName = <Item>(
  items: readonly Item[],
  searchNameOf: (item: Item) => string,
): Item[] =>
  items
    .map(item => ({item, key: toKey(searchNameOf(item))}))
    .sort((one, other) => compareNames(one.key, other.key))
    .map(({item}) => item)

/**
 * Sorts users or groups by name in the app's language, ignoring accents and case. Items without a
 * name come first.
 */
export const sortByName = <Item>(
  items: readonly Item[],
  nameOf: (item: Item) => string | null | undefined,
): Item[] => sortBySearchName(items, item => NormalizeForSearch(nameOf(item)))

/** Sorts by character codes, ignoring case: accented letters come after "z". */
export const sortByCharacters = <Item>(
  items: readonly Item[],
  nameOf: (item: Item) => string | null | undefined,
): Item[] =>
  items
    .map(item => ({item, text: (nameOf(item) ?? '').toLocaleLowerCase()}))
    .sort((one, other) => Number(one.text > other.text) - Number(one.text < other.text))
    .map(({item}) => item)
