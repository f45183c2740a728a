/** Records write "party-popper", and the icon set has "PartyPopper"; some records do as well. */
export const nameInSet = (name: string) =>
  name.replace(/(?:^|-)(.)/g, (_, first: string) => first.toUpperCase())

/** The name under which records keep an icon of the set; others than this app look it up, too. */
export const nameInRecords = (name: string) =>
  name
    .replace(/^(Arrow(?:Down|Up)\d)(\d)$/, '$1-$2')
    .replace(/(?<!^)[A-Z]|(?<![\d-]|\dx)\d/g, '-$&')
    .toLowerCase()
