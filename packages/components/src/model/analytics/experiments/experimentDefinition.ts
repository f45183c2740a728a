export type FlagOverride = {booleanValue?: boolean; name: string; stringValue?: string}

export type ExperimentDefinition = {
  /** An invitation made by somebody in the experiment names the variant. */
  affectsInvites?: boolean
  /** A new id diverts every installation anew. */
  experimentId: number | string
  name: string
  /** The share of installations that take part, from 0 to 1. */
  percentage: number
  /** None or an empty list stands for all. */
  platforms?: readonly string[]
  variants?: readonly {name: string; overrides?: readonly FlagOverride[]}[]
}
