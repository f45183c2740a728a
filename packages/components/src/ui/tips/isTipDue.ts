export type TipLimits = {
  enabled?: boolean
  /** null: no limit. */
  maxImpressions?: number | null
  minMsBetweenImpressions?: number
}

type TipCounter = {count?: number; lastTimestamp?: number}

/** Whether a tip may show now. The counter is undefined until it has loaded; tips with limits wait for it. */
export const isTipDue = (
  {enabled = false, maxImpressions = 0, minMsBetweenImpressions = 0}: TipLimits,
  counter: TipCounter | undefined,
  now: number,
) => {
  const isUnderLimit =
    maxImpressions === null || (counter !== undefined && (counter.count ?? 0) < maxImpressions)
  const isSpaced =
    !(minMsBetweenImpressions > 0) ||
    (counter !== undefined && (counter.lastTimestamp ?? 0) < now - minMsBetweenImpressions)
  return enabled && isUnderLimit && isSpaced
}
