/**
 * Removes all characters but a–z, digits and hyphens. Doesn't use locale-specific lower case, since Turkish
 * converts "I" to a letter that is invalid in links.
 */
export const normalizeLinkPath = (text: string) =>
  text
    .normalize('NFKD')
    .toLowerCase()
    .replace(/[^a-z0-9-]/g, '')
