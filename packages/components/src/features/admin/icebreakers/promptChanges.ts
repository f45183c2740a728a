import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'

/** The group's questions by field id. Null marks a question to delete. */
export type Prompts = Record<string, string | null>

export const listRows = (prompts: Prompts) =>
  Object.entries(prompts).flatMap(([fieldId, prompt]) =>
    prompt === null ? [] : [{fieldId, prompt}],
  )

/** Clearing a text doesn't count as a change, because the question keeps its stored text. */
export const hasChangedPrompts = (stored: Prompts, shown: Prompts) => {
  const rows = listRows(shown)
  return (
    rows.length !== Object.keys(stored).length ||
    Object.keys(stored).some(fieldId => shown[fieldId] === null) ||
    rows.some(({fieldId, prompt}) => prompt !== '' && prompt !== stored[fieldId])
  )
}

/** Drops new texts for answered questions, including those answered during editing. */
export const withoutAnsweredQuestions = (
  changes: Partial<Prompts>,
  counts: Record<string, number>,
) => {
  const kept: Prompts = {}
  for (const [fieldId, prompt] of Object.entries(changes)) {
    if (prompt === null || (prompt !== undefined && !counts[fieldId])) kept[fieldId] = prompt
  }
  return kept
}

/** Returns the database updates for the group's questions, and their texts for the analytics event. */
export const getPromptUpdates = (storedIds: readonly string[], changes: Partial<Prompts>) => {
  const updates: Record<string, unknown> = {}
  const removed: string[] = []
  const written: string[] = []
  const now = FirebaseServerTimestamp()
  for (const [fieldId, prompt] of Object.entries(changes)) {
    const isStored = storedIds.includes(fieldId)
    if (prompt === null && isStored) {
      removed.push('deleted')
      updates[`${fieldId}/deleted`] = true
    } else if (prompt && isStored) {
      written.push(`updated: ${prompt}`)
      updates[`${fieldId}/prompt`] = prompt
      updates[`${fieldId}/timestampLastModified`] = now
    } else if (prompt) {
      written.push(`new: ${prompt}`)
      updates[fieldId] = {prompt, timestampCreation: now, timestampLastModified: now}
    }
  }
  return {prompts: [...removed, ...written], updates}
}
