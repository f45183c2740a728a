/** A group's waiver, as plain text. With version 0 it doesn't need to be signed. */
export type ESignDocument = {
  body?: string
  documentId?: string
  timestampCreated?: number
  timestampLastUpdated?: number
  title?: string
  version?: number
}

/** A signature with a copy of the signed text, which later changes don't affect. */
export type ESignature = {document?: ESignDocument; timestampCreated?: number}

/** By document id. */
export type ESignatureSummary = Record<string, {signatureId?: string; version?: number}>
export type GroupESignatureSummary = Record<
  string,
  Record<string, {timestampLastUpdated?: number; version?: number}>
>

/**
 * Default titles. The editor saves the word "waiver" in the leader's language, and members see it
 * translated into theirs.
 */
const defaultTitles = ['Waiver', '同意書']

export const waiverTitle = ({title}: ESignDocument, translatedTitle: string) =>
  title === undefined || defaultTitles.includes(title) ? translatedTitle : title

export const isSameText = (one: ESignDocument | null, other: ESignDocument | null) =>
  one?.body === other?.body && one?.title === other?.title && one?.version === other?.version
