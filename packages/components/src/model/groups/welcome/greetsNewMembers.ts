import type {WelcomeMessageRecord} from './WelcomeMessageFirebase'

/** A leader may have switched it on and said nothing yet. */
export const greetsNewMembers = (welcome: WelcomeMessageRecord | null | undefined): boolean =>
  !!welcome && welcome.enabled !== false && !!(welcome.greeterUserId || welcome.message?.trim())
