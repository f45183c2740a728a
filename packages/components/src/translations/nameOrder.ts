import {NormalizeForSearch} from './textHelpers'
import {TranslationEngine} from './TranslationEngine'

/** A name as lists compare it. In plain ones the letters and digits alone decide. */
export type NameKey = {isPlain: boolean; text: string}

const toKey = (searchName: string): NameKey => ({
  isPlain: /^[a-z0-9 ]*$/.test(searchName),
  text: searchName,
})

export const toNameKey = (name: string | null | undefined) => toKey(NormalizeForSearch(name))

type Order = {collator: Intl.Collator; language: string | undefined; lettersDecide: boolean}

let order: Order | undefined

/** Making a collator takes far longer than comparing, so all lists share one. */
const getOrder = () => {
  const {language} = TranslationEngine
  if (!order || order.language !== language) {
    const collator = new Intl.Collator(language)
    const lettersDecide = /^(en|ja)\b/.test(collator.resolvedOptions().locale)
    order = {collator, language, lettersDecide}
  }
  return order
}

/** Phones take long to ask for their language's order, which few names need. */
export const compareNames = (one: NameKey, other: NameKey) => {
  const {collator, lettersDecide} = getOrder()
  return lettersDecide && one.isPlain && other.isPlain
    ? Number(one.text > other.text) - Number(one.text < other.text)
    : collator.compare(one.text, other.text)
}

/** By what `NormalizeForSearch` made of each name, for lists that are searched as well. */
export const sortBySearchName = <Item>(
  items: readonly Item[],
  searchNameOf: (item: Item) => string,
): Item[] =>
  items
    .map(item => ({item, key: toKey(searchNameOf(item))}))
    .sort((one, other) => compareNames(one.key, other.key))
    .map(({item}) => item)

/**
 * The order of people and groups in most lists by name: the reader's language decides, accents and
 * capitals don't count. Those without a name come first.
 */
export const sortByName = <Item>(
  items: readonly Item[],
  nameOf: (item: Item) => string | null | undefined,
): Item[] => sortBySearchName(items, item => NormalizeForSearch(nameOf(item)))

/** Some lists go by the letters' codes: accented ones stand after "z", capitals don't count. */
export const sortByCharacters = <Item>(
  items: readonly Item[],
  nameOf: (item: Item) => string | null | undefined,
): Item[] =>
  items
    .map(item => ({item, text: (nameOf(item) ?? '').toLocaleLowerCase()}))
    .sort((one, other) => Number(one.text > other.text) - Number(one.text < other.text))
    .map(({item}) => item)
