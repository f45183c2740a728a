/** Turns a bare path into an app link; other links stay as they are. */
export const normalizeDeepLink = (link: string) => (link.startsWith('/') ? `zorvi://${link}` : link)

/** The path of a link, or its host for links such as "zorvi://signout". */
export const resolveDeepLinkPathname = (link: string, {ensureLeadingSlash = false} = {}) => {
  const normalized = normalizeDeepLink(link)
  if (!URL.canParse(normalized)) return ensureLeadingSlash ? '/' : ''
  const {host, pathname} = new URL(normalized)
  const path = pathname || host
  if (ensureLeadingSlash) return path.startsWith('/') ? path : `/${path}`
  return path.replace(/^\//, '')
}
