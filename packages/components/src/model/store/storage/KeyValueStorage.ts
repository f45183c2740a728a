/** Synchronous storage of small strings. */
export type KeyValueStorage = {
  getString: (key: string) => string | undefined
  remove: (key: string) => void
  set: (key: string, text: string) => void
}
