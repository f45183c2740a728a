/** A browser tells a page itself when somebody is about to lose what they type. */
export const isTyping = (): boolean => false
