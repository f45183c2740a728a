import type english from './english.json'

type Catalogue = typeof english

/** A family of plural forms is asked for by the name its forms share. */
type FamilyName<Name extends string> = Name extends `${infer Family}_${'one' | 'other'}`
  ? Family
  : Name

type PathsIn<Texts> = {
  [Name in keyof Texts & string]: Texts[Name] extends string
    ? FamilyName<Name>
    : `${Name}.${keyof Texts[Name] & string}`
}[keyof Texts & string]

export type TextNamespace = keyof Catalogue

/** The path of a text within one namespace, as in "memberCount" or "contentDeleted.video". */
export type TextPath<Namespace extends TextNamespace> = PathsIn<Catalogue[Namespace]>

/** Names one text of the catalogue, as in "shared:memberCount". */
export type TextKey =
  | {[Namespace in TextNamespace]: `${Namespace}:${TextPath<Namespace>}`}[TextNamespace]
  // Has no text on purpose: it shows its own name.
  | 'shared:update'

/** What fills a text's placeholders; `count` also picks the plural form. */
export type TextValues = Record<string, number | string> & {count?: number}
