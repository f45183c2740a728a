/**
 * What a link's path may hold: a to z, digits and hyphens. Lower case doesn't follow the phone's
 * language: Turkish would turn "I" into a letter that no link has.
 */
export const normalizeLinkPath = (text: string) =>
  text
    .normalize('NFKD')
    .toLowerCase()
    .replace(/[^a-z0-9-]/g, '')
