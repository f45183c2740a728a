/** A group's waiver: plain text. Of version 0 nobody is asked to sign it. */
export type ESignDocument = {
  body?: string
  documentId?: string
  timestampCreated?: number
  timestampLastUpdated?: number
  title?: string
  version?: number
}

/** The text as it was signed, whatever has become of it since. */
export type ESignature = {document?: ESignDocument; timestampCreated?: number}

/** By document. */
export type ESignatureSummary = Record<string, {signatureId?: string; version?: number}>
export type GroupESignatureSummary = Record<
  string,
  Record<string, {timestampLastUpdated?: number; version?: number}>
>

export const isSameText = (one: ESignDocument | null, other: ESignDocument | null) =>
  one?.body === other?.body && one?.title === other?.title && one?.version === other?.version
