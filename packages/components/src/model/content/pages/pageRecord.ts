/** A page that a group publishes for its members. The back end adds the preview of its link. */
export type PageRecord = {
  body?: string
  communityId?: string | null
  creationTimestamp?: number
  heroImageUrl?: string
  /** its key; not stored */
  id?: string
  lastModifiedTimestamp?: number
  link?: string
  linkPreview?: {faviconUrl?: string; imageUrl?: string; title?: string; url?: string}
  networkId?: string | null
  ownerId?: string
  title?: string
}

/** What the editor writes. */
export type PageFields = {
  body: string
  communityId: string | null
  heroImageUrl: string
  link: string
  networkId: string | null
  title: string
}
