/** Converts "party-popper" to Lucide's "PartyPopper". Some records already contain the latter. */
export const toLucideIconName = (name: string) =>
  name.replace(/(?:^|-)(.)/g, (_, first: string) => first.toUpperCase())

/** Converts a Lucide name to the form stored in records, which other clients read too. */
export const toStoredIconName = (name: string) =>
  name
    .replace(/^(Arrow(?:Down|Up)\d)(\d)$/, '$1-$2')
    .replace(/(?<!^)[A-Z]|(?<![\d-]|\dx)\d/g, '-$&')
    .toLowerCase()
