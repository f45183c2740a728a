/** Quick reactions of new users. */
export const DefaultReactions = ['❤️', '😆', '🔥', '🙌', '👋', '👍']
