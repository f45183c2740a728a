/** Removes the data of data URIs, and query strings, which may contain access tokens. */
export const getLoggableUri = (uri: string) =>
  uri.split(uri.startsWith('data:') ? ',' : '?', 1)[0] ?? ''
