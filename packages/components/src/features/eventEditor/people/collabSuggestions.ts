/** Where the suggestions come from, in the order of the sections. */
const CollabPickerSection = {
  PREVIOUS_COLLABS: 'Previous_Collabs',
  USER_GROUPS: 'User_Groups',
  DISCOVERY_GROUPS: 'Discovery_Groups',
} as const
type CollabPickerSection = (typeof CollabPickerSection)[keyof typeof CollabPickerSection]

const titles = {
  [CollabPickerSection.PREVIOUS_COLLABS]: 'events:previousCollabs',
  [CollabPickerSection.USER_GROUPS]: 'events:yourGroups',
  [CollabPickerSection.DISCOVERY_GROUPS]: 'events:connectedGroups',
} as const

type Candidates = {
  connected: readonly string[]
  previous: readonly string[]
  /** The event's own group and the groups already selected. */
  taken: readonly string[]
  yours: readonly string[]
}

/** Lists each group once, in the first section it belongs to. */
export const suggestCollabs = ({connected, previous, taken, yours}: Candidates) => {
  const listed = new Set(taken)
  const takeNew = (ids: readonly string[]) =>
    ids.filter(id => {
      const isNew = id !== '' && !listed.has(id)
      listed.add(id)
      return isNew
    })
  const sections: [CollabPickerSection, string[]][] = [
    [CollabPickerSection.PREVIOUS_COLLABS, takeNew(previous)],
    [CollabPickerSection.USER_GROUPS, takeNew(yours)],
    [CollabPickerSection.DISCOVERY_GROUPS, takeNew(connected)],
  ]
  return sections
    .filter(([, communityIds]) => communityIds.length > 0)
    .map(([id, communityIds]) => ({communityIds, id, titleKey: titles[id]}))
}
