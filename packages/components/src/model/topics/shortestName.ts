/** A conversation's name has at least so many letters. */
export const shortestName = 3
