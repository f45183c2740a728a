import type {TextKey} from '@/translations/textKeys'

export type WhatsNewBullet = {
  /** Shows the text as a plain paragraph. */
  hideBullet?: boolean
  /** Bold text before `text`. */
  leadText?: TextKey
  link?: readonly [text: TextKey, address: string]
  text?: TextKey
}

export type WhatsNewArticle = {
  /** Midnight of the release day in the user's time zone. */
  date: Date
  id: string
  sections: readonly {bullets?: readonly WhatsNewBullet[]; title: TextKey}[]
}

/** Newest first. The app announces the first one. */
export const WHATS_NEW_ARTICLES: readonly WhatsNewArticle[] = [
  {
    date: new Date(2026, 11, 22),
    id: '5f0c7a3e-6b1d-4f3a-9f1e-2d8f5f6f1c01',
    sections: [
      {
        bullets: [
          {leadText: 'whatsNew:moreInGroups.lead1', text: 'whatsNew:moreInGroups.text1'},
          {leadText: 'whatsNew:moreInGroups.lead2', text: 'whatsNew:moreInGroups.text2'},
        ],
        title: 'whatsNew:moreInGroups.title',
      },
    ],
  },
  {
    date: new Date(2026, 11, 15),
    id: '1d65dca1-3098-5f01-b65b-2f0db6eb4daa',
    sections: [
      {
        bullets: [
          {leadText: 'whatsNew:leaders.lead1', text: 'whatsNew:leaders.text1'},
          {leadText: 'whatsNew:leaders.lead2', text: 'whatsNew:leaders.text2'},
        ],
        title: 'whatsNew:leaders.title',
      },
    ],
  },
  {
    date: new Date(2026, 11, 8),
    id: 'a247006a-96c5-5870-bfbf-507147365934',
    sections: [
      {
        bullets: [
          {leadText: 'whatsNew:support.lead1', text: 'whatsNew:support.text1'},
          {text: 'whatsNew:support.text2'},
        ],
        title: 'whatsNew:support.title',
      },
    ],
  },
  {
    date: new Date(2026, 11, 1),
    id: 'b27a8d1a-a91e-5da4-91b1-418740ea4e82',
    sections: [
      {
        bullets: [{text: 'whatsNew:startGroup.text'}],
        title: 'whatsNew:startGroup.title',
      },
    ],
  },
  {
    date: new Date(2026, 10, 24),
    id: 'e75b8b69-cc7a-5ced-a218-0d3c4645c2d2',
    sections: [
      {
        bullets: [{text: 'whatsNew:invite.text'}],
        title: 'whatsNew:invite.title',
      },
    ],
  },
  {
    date: new Date(2026, 10, 17),
    id: 'c030113f-4e6c-5273-8b25-7ac939af9f92',
    sections: [
      {
        bullets: [{text: 'whatsNew:account.text'}],
        title: 'whatsNew:account.title',
      },
    ],
  },
  {
    date: new Date(2026, 10, 10),
    id: '53b909d6-37a8-578d-a40b-299fa0fefd35',
    sections: [
      {
        bullets: [
          {leadText: 'whatsNew:news.lead1', text: 'whatsNew:news.text1'},
          {text: 'whatsNew:news.text2'},
        ],
        title: 'whatsNew:news.title',
      },
    ],
  },
  {
    date: new Date(2026, 10, 3),
    id: 'e0b189d7-74a4-5070-868c-41545fda9a50',
    sections: [
      {
        bullets: [
          {leadText: 'whatsNew:chats.lead1', text: 'whatsNew:chats.text1'},
          {text: 'whatsNew:chats.text2'},
        ],
        title: 'whatsNew:chats.title',
      },
    ],
  },
  {
    date: new Date(2026, 9, 27),
    id: '92db391a-a51f-547c-a697-79d864d6276d',
    sections: [
      {
        bullets: [
          {leadText: 'whatsNew:planning.lead1', text: 'whatsNew:planning.text1'},
          {text: 'whatsNew:planning.text2'},
        ],
        title: 'whatsNew:planning.title',
      },
    ],
  },
  {
    date: new Date(2026, 9, 20),
    id: '25ec60d1-c2bd-56fe-9590-ef29b6075c3b',
    sections: [
      {
        bullets: [
          {text: 'whatsNew:registration.text1'},
          {leadText: 'whatsNew:registration.lead2', text: 'whatsNew:registration.text2'},
        ],
        title: 'whatsNew:registration.title',
      },
    ],
  },
  {
    date: new Date(2026, 9, 13),
    id: '9cae7a0e-66cc-5973-8971-28b436c95d46',
    sections: [
      {
        bullets: [{text: 'whatsNew:eventPage.text'}],
        title: 'whatsNew:eventPage.title',
      },
    ],
  },
  {
    date: new Date(2026, 9, 6),
    id: 'f7719ef7-dc91-579b-9a81-137402debd8c',
    sections: [
      {
        bullets: [{text: 'whatsNew:conversations.text'}],
        title: 'whatsNew:conversations.title',
      },
    ],
  },
  {
    date: new Date(2026, 8, 29),
    id: '449eb6c9-67e5-543a-8c3b-bd5ad98e1725',
    sections: [
      {
        bullets: [{text: 'whatsNew:albums.text'}],
        title: 'whatsNew:albums.title',
      },
    ],
  },
  {
    date: new Date(2026, 8, 22),
    id: 'f7ff8839-2e85-5a3a-bf6b-538452fe36a2',
    sections: [
      {
        bullets: [
          {leadText: 'whatsNew:calendar.lead1', text: 'whatsNew:calendar.text1'},
          {text: 'whatsNew:calendar.text2'},
        ],
        title: 'whatsNew:calendar.title',
      },
    ],
  },
  {
    date: new Date(2026, 8, 15),
    id: 'e5d7def3-762e-5cee-be52-6082bb33e6a7',
    sections: [
      {
        bullets: [{text: 'whatsNew:payments.text'}],
        title: 'whatsNew:payments.title',
      },
    ],
  },
  {
    date: new Date(2026, 8, 8),
    id: '209de4d5-d14d-5789-bde0-529d4ddc4919',
    sections: [
      {
        bullets: [{text: 'whatsNew:waivers.text1'}, {text: 'whatsNew:waivers.text2'}],
        title: 'whatsNew:waivers.title',
      },
    ],
  },
  {
    date: new Date(2026, 8, 1),
    id: '4a2b3ca8-c574-51e8-bae7-a428ca990aaa',
    sections: [
      {
        bullets: [
          {leadText: 'whatsNew:profiles.lead1', text: 'whatsNew:profiles.text1'},
          {leadText: 'whatsNew:profiles.lead2', text: 'whatsNew:profiles.text2'},
        ],
        title: 'whatsNew:profiles.title',
      },
    ],
  },
  {
    date: new Date(2026, 7, 25),
    id: '0b6a1c52-8c0e-4c59-8f0a-77b0d2a4c102',
    sections: [
      {
        bullets: [{text: 'whatsNew:discovery.text'}],
        title: 'whatsNew:discovery.title',
      },
    ],
  },
  {
    date: new Date(2026, 7, 18),
    id: '0fe13e7d-2aa3-5198-9b29-f67a102b896f',
    sections: [
      {
        bullets: [{text: 'whatsNew:hello.text'}],
        title: 'whatsNew:hello.title',
      },
    ],
  },
]
