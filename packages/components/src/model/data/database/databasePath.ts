/** Characters that keys can't contain. React Native Firebase also rejects the last two. */
const forbidden = /[.#$[\]/\p{Cc}'?]/u

/**
 * Builds a path from fixed segments and ids: databasePath`/users/${userId}/name`. Rejects invalid ids, which
 * may come from a link: an empty id, or one with a slash, would lead to a different path.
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
