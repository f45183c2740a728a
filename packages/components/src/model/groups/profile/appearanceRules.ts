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

/** The fields of a group's profile that its admins can edit in the appearance form. */
export type GroupAppearance = Record<(typeof fields)[number], string>

const mapFields = (valueOf: (field: keyof GroupAppearance) => string) =>
  Object.fromEntries(fields.map(field => [field, valueOf(field)])) as GroupAppearance

export const getAppearance = (profile: CommunityProfileRecord): GroupAppearance =>
  mapFields(field => profile[field] ?? '')

/** The values to save. */
export const trimAppearance = (appearance: GroupAppearance): GroupAppearance =>
  mapFields(field => appearance[field].trim())

/** Fields that are missing in the stored profile count as changed, even if the new value is empty. */
export const findAppearanceChanges = (
  appearance: GroupAppearance,
  profile: CommunityProfileRecord,
): Partial<GroupAppearance> =>
  Object.fromEntries(
    fields
      .filter(field => appearance[field] !== profile[field])
      .map(field => [field, appearance[field]]),
  )
