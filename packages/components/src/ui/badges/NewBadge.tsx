import {PureNewBadge, type PureNewBadgeProps} from './PureNewBadge'
import {type NewBadgeVisibilityOptions, useNewBadgeVisibility} from './useNewBadgeVisibility'

/** Marks a control as a new feature for users who haven't used it yet. */
export function NewBadge({
  durationDays,
  maxInteractions,
  userInteractionId,
  ...badgeProps
}: NewBadgeVisibilityOptions & PureNewBadgeProps) {
  const isVisible = useNewBadgeVisibility({durationDays, maxInteractions, userInteractionId})
  return isVisible ? <PureNewBadge {...badgeProps} /> : null
}
