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

/** The editor saves its leader's word for a waiver as the title; members read their own. */
const plainTitles = ['Waiver', '同意書']

export const waiverTitle = ({title}: ESignDocument, ownWord: string) =>
  title === undefined || plainTitles.includes(title) ? ownWord : title

export const isSameText = (one: ESignDocument | null, other: ESignDocument | null) =>
  one?.body === other?.body && one?.title === other?.title && one?.version === other?.version
