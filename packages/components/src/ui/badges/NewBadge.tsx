import {PureNewBadge, type PureNewBadgeProps} from './PureNewBadge'
import {type NewBadgeVisibilityOptions, useNewBadgeVisibility} from './useNewBadgeVisibility'

/** Advertises a feature next to its control, to those who may not have met it yet. */
export function NewBadge({
  durationDays,
  maxInteractions,
  userInteractionId,
  ...badgeProps
}: NewBadgeVisibilityOptions & PureNewBadgeProps) {
  const isVisible = useNewBadgeVisibility({durationDays, maxInteractions, userInteractionId})
  return isVisible ? <PureNewBadge {...badgeProps} /> : null
}
