/** The quick reactions that everyone starts with. */
export const DefaultReactions = ['❤️', '😆', '🔥', '🙌', '👋', '👍']
