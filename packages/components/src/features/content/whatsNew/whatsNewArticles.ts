export type WhatsNewBullet = {
  /** Reads as a plain sentence. */
  hideBullet?: boolean
  /** In bold before the text. */
  leadText?: string
  link?: readonly [text: string, address: string]
  text?: string
}

export type WhatsNewArticle = {
  /** Midnight of the release day, where the reader is. */
  date: Date
  id: string
  sections: readonly {bullets?: readonly WhatsNewBullet[]; title: string}[]
}

/** Newest first; the head of the list is what the app tells of. */
export const WHATS_NEW_ARTICLES: readonly WhatsNewArticle[] = [
  {
    date: new Date(2026, 11, 22),
    id: '5f0c7a3e-6b1d-4f3a-9f1e-2d8f5f6f1c01',
    sections: [
      {
        bullets: [
          {leadText: 'Pages', text: 'hold what everybody in a group should find again.'},
          {leadText: 'Benefits', text: 'show what your group gets from its friends.'},
        ],
        title: '🎁\u00A0More in every group',
      },
      {
        bullets: [
          {text: 'Change your e-mail address, your password and your photos in one place.'},
        ],
        title: '👤\u00A0Your account',
      },
    ],
  },
  {
    date: new Date(2026, 11, 15),
    id: '0b6a1c52-8c0e-4c59-8f0a-77b0d2a4c102',
    sections: [
      {
        bullets: [{text: 'Find groups near you, by name, or through your friends.'}],
        title: '🧭\u00A0Discover groups',
      },
    ],
  },
]
