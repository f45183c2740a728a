/** Sizes of message bubbles in points. */
export const BubbleSizes = {
  MESSAGE_BORDER_RADIUS: 10,
  /** The indent of bubbles, below the author's avatar. */
  MESSAGE_MARGIN: 40,
  MESSAGE_MAX_WIDTH: 300,
  MESSAGE_PADDING: 8,
} as const

export const MediaGridSizes = {IMAGE_MAX_WIDTH: 220, MESSAGE_MAX_WIDTH: 320} as const
