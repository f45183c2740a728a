/** A group's message to new members. */
export type WelcomeMessageRecord = {
  /** If false, new members get no message. */
  enabled?: boolean
  /** The member who is shown as the author. */
  greeterUserId?: string
  message?: string
}

/** Whether there is a message to show: an admin may have enabled it without writing anything. */
export const greetsNewMembers = (welcome: WelcomeMessageRecord | null | undefined): boolean =>
  !!welcome && welcome.enabled !== false && !!(welcome.greeterUserId || welcome.message?.trim())
