import {fontFamily} from './fontFamily'

/** Sizes in density-independent pixels. */
export const StyleConstants = {
  ASPECT_RATIO_HERO_IMAGE: 1,
  ASPECT_RATIO_PAGE_CARD: 0.8,
  /** Windows narrower than these are medium, small and extra small. */
  BREAKPOINT_MD: 1280,
  BREAKPOINT_SM: 960,
  BREAKPOINT_XS: 600,
  /** Maximum width of pages with a cover image and of many forms. */
  COLUMN: 500,
  EXTRA_ROUNDNESS: 15,
  FAVICON_SIZE: 40,
  FONT_FAMILY: fontFamily,
  GROUP_ICON_SIZE: 50,
  LESS_ROUNDNESS: 4,
  MOBILE_BOTTOM_NAV_HEIGHT: 56,
  MOBILE_HEADER_HEIGHT: 66,
  ROUNDNESS: 8,
  SPACING: 16,
  /** Default duration of animations in ms. */
  TIMING: 200,
} as const
