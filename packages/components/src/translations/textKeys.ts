import type english from './english.json'

type Catalogue = typeof english

/** Plural forms share one key, without their suffix. */
type FamilyName<Name extends string> = Name extends `${infer Family}_${'one' | 'other'}`
  ? Family
  : Name

type PathsIn<Texts> = {
  [Name in keyof Texts & string]: Texts[Name] extends string
    ? FamilyName<Name>
    : `${Name}.${keyof Texts[Name] & string}`
}[keyof Texts & string]

export type TextNamespace = keyof Catalogue

/** The path of a text in its namespace, as in "memberCount" or "contentDeleted.video". */
export type TextPath<Namespace extends TextNamespace> = PathsIn<Catalogue[Namespace]>

/** The key of a text, as in "shared:memberCount". */
export type TextKey =
  | {[Namespace in TextNamespace]: `${Namespace}:${TextPath<Namespace>}`}[TextNamespace]
  // Intentionally has no text, so that the key itself is shown.
  | 'shared:update'

/** The values of a text's placeholders; `count` also selects the plural form. */
export type TextValues = Record<string, number | string> & {count?: number}
