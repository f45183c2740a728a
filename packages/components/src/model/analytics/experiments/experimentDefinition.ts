export type FlagOverride = {booleanValue?: boolean; name: string; stringValue?: string}

export type ExperimentDefinition = {
  /** Invitations from participants include the name of the variant. */
  affectsInvites?: boolean
  /** Changing the id assigns all installations to new variants. */
  experimentId: number | string
  name: string
  /** The fraction of installations that take part, from 0 to 1. */
  percentage: number
  /** Undefined or empty means all platforms. */
  platforms?: readonly string[]
  variants?: readonly {name: string; overrides?: readonly FlagOverride[]}[]
}
