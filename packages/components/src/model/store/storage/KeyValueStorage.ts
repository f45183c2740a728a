/** Small texts by key, read and written at once. */
export type KeyValueStorage = {
  getString: (key: string) => string | undefined
  remove: (key: string) => void
  set: (key: string, text: string) => void
}
