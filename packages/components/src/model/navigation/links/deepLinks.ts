/** A bare path becomes a link of the app; every other link stays as it is. */
export const normalizeDeepLink = (link: string) => (link.startsWith('/') ? `zorvi://${link}` : link)

/** The path of a link, or its host where the scheme is followed by the path at once. */
export const resolveDeepLinkPathname = (link: string, {ensureLeadingSlash = false} = {}) => {
  const normalized = normalizeDeepLink(link)
  if (!URL.canParse(normalized)) return ensureLeadingSlash ? '/' : ''
  const {host, pathname} = new URL(normalized)
  const path = pathname || host
  if (ensureLeadingSlash) return path.startsWith('/') ? path : `/${path}`
  return path.replace(/^\//, '')
}
