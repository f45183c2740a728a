/** Characters that no key may hold; the phones' client refuses the last two as well. */
const forbidden = /[.#$[\]/\p{Cc}'?]/u

/**
 * Builds a path from fixed words and ids: databasePath`/users/${userId}/name`. Ids may come from
 * outside; an empty one, or one with a slash, would lead to another place.
 */
export const databasePath = (words: TemplateStringsArray, ...ids: (number | string)[]) =>
  String.raw(
    {raw: words},
    ...ids.map(id => {
      const key = String(id)
      if (key === '' || forbidden.test(key)) {
        throw Object.assign(new Error('Not a database key'), {code: 'database/invalid-key'})
      }
      return key
    }),
  )
