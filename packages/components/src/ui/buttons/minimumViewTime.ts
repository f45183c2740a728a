/**
 * Milliseconds after which the user must have noticed the effect of a press. Users who notice nothing press
 * again after about a second.
 */
export const minimumViewTime = 1200
