import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'

/** What a group asks, by field id; null for a question that is to go. */
export type Prompts = Record<string, string | null>

export const listRows = (prompts: Prompts) =>
  Object.entries(prompts).flatMap(([fieldId, prompt]) =>
    prompt === null ? [] : [{fieldId, prompt}],
  )

/** An emptied question keeps its text, so that alone is nothing to save. */
export const hasChangedPrompts = (stored: Prompts, shown: Prompts) => {
  const rows = listRows(shown)
  return (
    rows.length !== Object.keys(stored).length ||
    Object.keys(stored).some(fieldId => shown[fieldId] === null) ||
    rows.some(({fieldId, prompt}) => prompt !== '' && prompt !== stored[fieldId])
  )
}

/** An answered question can't become another one, also when the answer came while it was edited. */
export const withoutAnswered = (changes: Partial<Prompts>, counts: Record<string, number>) => {
  const kept: Prompts = {}
  for (const [fieldId, prompt] of Object.entries(changes)) {
    if (prompt === null || (prompt !== undefined && !counts[fieldId])) kept[fieldId] = prompt
  }
  return kept
}

/** What a save writes below the group's questions, and what is told of it. */
export const planPromptChanges = (storedIds: readonly string[], changes: Partial<Prompts>) => {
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
