/** All form values as a flat record, so that each answer is compared and saved separately. */
export type GroupProfileValues = Record<string, boolean | number | string>

const answerPrefix = 'answer:'

export const answerKey = (fieldId: string) => answerPrefix + fieldId

/** Splits the changes by where they are stored. */
export const splitChanges = (changes: GroupProfileValues) => {
  const answers: Record<string, string> = {}
  const memberSince: GroupProfileValues = {}
  for (const [key, value] of Object.entries(changes)) {
    if (key.startsWith(answerPrefix)) answers[key.slice(answerPrefix.length)] = String(value)
    else if (key.startsWith('memberSince')) memberSince[key] = value
  }
  return {answers, memberSince}
}
