import {StyleConstants} from '@/ui/look/styleConstants'

type Placement = {bottom: number} | {top: number}

type Surroundings = {
  /** Height and vertical position of the element that the snackbar is next to. */
  anchor?: {height: number; y: number}
  cardHeight: number
  insets: {bottom: number; top: number}
  offset?: number
  position?: 'bottom' | 'top'
  windowHeight: number
}

/** The position of a snackbar: at an edge of the window, or above or below its anchor. */
export const placeSnackbar = ({
  anchor,
  cardHeight,
  insets,
  offset,
  position,
  windowHeight,
}: Surroundings): Placement => {
  const margin = StyleConstants.SPACING
  const keepInside = (distance: number) =>
    Math.max(margin, Math.min(distance, windowHeight - cardHeight - margin))

  if (anchor) {
    const gap = offset ?? margin
    const isBelow = position === 'bottom'
    // A sheet that is still sliding in is measured too low.
    const y = Math.min(anchor.y, windowHeight - anchor.height)
    const top = isBelow ? y + anchor.height + gap : y - cardHeight - gap
    return {top: keepInside(top)}
  }
  return position === 'top'
    ? {top: keepInside(offset ?? insets.top)}
    : {bottom: keepInside(offset ?? insets.bottom)}
}
