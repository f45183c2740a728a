/** A page that a group publishes for its members. The back end adds `linkPreview`. */
export type PageRecord = {
  body?: string
  communityId?: string | null
  creationTimestamp?: number
  heroImageUrl?: string
  /** The record's key; not stored in the record. */
  id?: string
  lastModifiedTimestamp?: number
  link?: string
  linkPreview?: {faviconUrl?: string; imageUrl?: string; title?: string; url?: string}
  networkId?: string | null
  ownerId?: string
  title?: string
}

/** Fields that the page editor saves. */
export type PageFields = {
  body: string
  communityId: string | null
  heroImageUrl: string
  link: string
  networkId: string | null
  title: string
}
