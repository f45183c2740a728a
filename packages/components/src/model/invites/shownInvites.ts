/**
 * Invitations that the person has seen in this run of the app. Whoever closes one comes back to where
 * they were, and stays there.
 */
export const shownInviteIds = new Set<string>()
