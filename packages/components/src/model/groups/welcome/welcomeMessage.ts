/** The first words that a group has for its new members. */
export type WelcomeMessageRecord = {
  /** Off: new members are not greeted. */
  enabled?: boolean
  /** The member who says the message. */
  greeterUserId?: string
  message?: string
}

/** A leader may have switched it on and said nothing yet. */
export const greetsNewMembers = (welcome: WelcomeMessageRecord | null | undefined): boolean =>
  !!welcome && welcome.enabled !== false && !!(welcome.greeterUserId || welcome.message?.trim())
