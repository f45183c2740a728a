/**
 * Keeps Hebrew or Arabic words from reordering the sentence that contains them, such as "2 votes" to "votes 2".
 * The first character keeps a sentence left-to-right that starts with them. Only for texts that people read: the
 * back end refuses names that contain these characters.
 */
export const isolateRightToLeft = (text: string) =>
  /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/.test(text) ? `\u200e\u2068${text}\u2069` : text
