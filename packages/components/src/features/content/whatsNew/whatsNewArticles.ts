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
          {
            leadText: 'Benefits',
            text: 'show what your group gets from its friends, with codes for those who hold a role.',
          },
        ],
        title: '🎁\u00A0More in every group',
      },
    ],
  },
  {
    date: new Date(2026, 11, 15),
    id: '1d65dca1-3098-5f01-b65b-2f0db6eb4daa',
    sections: [
      {
        bullets: [
          {leadText: 'Icebreakers', text: 'and a first greeting help newcomers to begin.'},
          {leadText: 'Your mailing list', text: 'hears of new members every night.'},
        ],
        title: '🧰\u00A0For those who lead',
      },
    ],
  },
  {
    date: new Date(2026, 11, 8),
    id: 'a247006a-96c5-5870-bfbf-507147365934',
    sections: [
      {
        bullets: [
          {
            leadText: 'Plans',
            text: 'can be monthly or yearly, and bring a role and a badge with them.',
          },
          {text: 'Groups link a bank account and see what comes in.'},
        ],
        title: '💜\u00A0Members can support their group',
      },
    ],
  },
  {
    date: new Date(2026, 11, 1),
    id: 'b27a8d1a-a91e-5da4-91b1-418740ea4e82',
    sections: [
      {
        bullets: [{text: 'A few steps lead from a name and a photo to your first members.'}],
        title: '🌱\u00A0Start a group',
      },
    ],
  },
  {
    date: new Date(2026, 10, 24),
    id: 'e75b8b69-cc7a-5ced-a218-0d3c4645c2d2',
    sections: [
      {
        bullets: [{text: 'Invite people by link, by e-mail or from your contacts.'}],
        title: '💌\u00A0Bring your friends',
      },
    ],
  },
  {
    date: new Date(2026, 10, 17),
    id: 'c030113f-4e6c-5273-8b25-7ac939af9f92',
    sections: [
      {
        bullets: [
          {text: 'Change your e-mail address, your password and your photos in one place.'},
        ],
        title: '👤\u00A0Your account',
      },
    ],
  },
  {
    date: new Date(2026, 10, 10),
    id: '53b909d6-37a8-578d-a40b-299fa0fefd35',
    sections: [
      {
        bullets: [
          {leadText: 'Activity', text: 'gathers what happened in your groups.'},
          {
            text: 'Choose for each kind of news, each group and each chat whether your phone tells you.',
          },
        ],
        title: '🔔\u00A0Only the news you want',
      },
    ],
  },
  {
    date: new Date(2026, 10, 3),
    id: 'e0b189d7-74a4-5070-868c-41545fda9a50',
    sections: [
      {
        bullets: [
          {
            leadText: 'Private topics',
            text: 'are for some members only, or for all who hold a role.',
          },
          {text: 'Write to one person, or open a chat for a few of you.'},
        ],
        title: '💬\u00A0Topics, and chats of your own',
      },
    ],
  },
  {
    date: new Date(2026, 9, 27),
    id: '92db391a-a51f-547c-a697-79d864d6276d',
    sections: [
      {
        bullets: [
          {leadText: 'Drafts', text: 'wait until you publish them.'},
          {text: 'Repeat an event every week, and share the work with other hosts.'},
        ],
        title: '📝\u00A0Plan events together',
      },
    ],
  },
  {
    date: new Date(2026, 9, 20),
    id: '25ec60d1-c2bd-56fe-9590-ef29b6075c3b',
    sections: [
      {
        bullets: [
          {text: 'Register yourself and your guests in one go.'},
          {leadText: 'The waitlist', text: 'moves up by itself when a place is free.'},
        ],
        title: '🎟️\u00A0Come along',
      },
    ],
  },
  {
    date: new Date(2026, 9, 13),
    id: '9cae7a0e-66cc-5973-8971-28b436c95d46',
    sections: [
      {
        bullets: [{text: 'See who comes, where to meet and what others ask, on one page.'}],
        title: '📍\u00A0Everything about an event',
      },
    ],
  },
  {
    date: new Date(2026, 9, 6),
    id: 'f7719ef7-dc91-579b-9a81-137402debd8c',
    sections: [
      {
        bullets: [
          {text: 'Answer a message, react to it, mention somebody, or let the group vote.'},
        ],
        title: '🎉\u00A0Livelier conversations',
      },
    ],
  },
  {
    date: new Date(2026, 8, 29),
    id: '449eb6c9-67e5-543a-8c3b-bd5ad98e1725',
    sections: [
      {
        bullets: [{text: 'Photos and videos of your events stand together, for the whole group.'}],
        title: '📸\u00A0Albums',
      },
    ],
  },
  {
    date: new Date(2026, 8, 22),
    id: 'f7ff8839-2e85-5a3a-bf6b-538452fe36a2',
    sections: [
      {
        bullets: [
          {leadText: 'The calendar', text: 'shows your group’s events by day.'},
          {text: 'Your own events stand in one list, whichever group they belong to.'},
        ],
        title: '🗓️\u00A0What is on',
      },
    ],
  },
  {
    date: new Date(2026, 8, 15),
    id: 'e5d7def3-762e-5cee-be52-6082bb33e6a7',
    sections: [
      {
        bullets: [{text: 'Keep a card on file, and see what you paid and for what.'}],
        title: '💳\u00A0Your payments',
      },
    ],
  },
  {
    date: new Date(2026, 8, 8),
    id: '209de4d5-d14d-5789-bde0-529d4ddc4919',
    sections: [
      {
        bullets: [
          {text: 'Sign your group’s waiver in the app, and read it again whenever you like.'},
          {text: 'Tell organizers what you liked, with your name or without.'},
        ],
        title: '✍️\u00A0Waivers and feedback',
      },
    ],
  },
  {
    date: new Date(2026, 8, 1),
    id: '4a2b3ca8-c574-51e8-bae7-a428ca990aaa',
    sections: [
      {
        bullets: [
          {leadText: 'Profiles', text: 'tell who is who.'},
          {leadText: 'Roles', text: 'show who does what in a group.'},
        ],
        title: '🫶\u00A0Get to know each other',
      },
    ],
  },
  {
    date: new Date(2026, 7, 25),
    id: '0b6a1c52-8c0e-4c59-8f0a-77b0d2a4c102',
    sections: [
      {
        bullets: [{text: 'Find groups near you, by name, or through your friends.'}],
        title: '🧭\u00A0Discover groups',
      },
    ],
  },
  {
    date: new Date(2026, 7, 18),
    id: '0fe13e7d-2aa3-5198-9b29-f67a102b896f',
    sections: [
      {
        bullets: [{text: 'Zorvi speaks English and Japanese, and is easy on your eyes at night.'}],
        title: '👋\u00A0Hello!',
      },
    ],
  },
]
