import type {CommunityProfileRecord} from './communityProfileRecord'

const fields = [
  'communityName',
  'description',
  'heroImageUrl',
  'iconUrl',
  'locationName',
  'requirements',
  'vanityUrl',
] as const

/** How a group looks to others, as far as its leaders write it. */
export type GroupAppearance = Record<(typeof fields)[number], string>

const mapFields = (valueOf: (field: keyof GroupAppearance) => string) =>
  Object.fromEntries(fields.map(field => [field, valueOf(field)])) as GroupAppearance

export const getAppearance = (profile: CommunityProfileRecord): GroupAppearance =>
  mapFields(field => profile[field] ?? '')

/** What can be saved. */
export const trimAppearance = (shown: GroupAppearance): GroupAppearance =>
  mapFields(field => shown[field].trim())

/** A field that the stored profile lacks counts as changed, even to an empty one. */
export const findAppearanceChanges = (
  appearance: GroupAppearance,
  profile: CommunityProfileRecord,
): Partial<GroupAppearance> =>
  Object.fromEntries(
    fields
      .filter(field => appearance[field] !== profile[field])
      .map(field => [field, appearance[field]]),
  )
