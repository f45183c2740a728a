/** As much of an address as logs may carry: no picture, and no key to one. */
export const getLoggableUri = (uri: string) =>
  uri.split(uri.startsWith('data:') ? ',' : '?', 1)[0] ?? ''
