import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import type {InboxNotification} from '../../../components/src/model/notifications/inbox/inboxNotification.ts'
import {HOUR} from '../durations.ts'
import type {World} from '../World.ts'
import {groupPicturePaths} from './pictures/sampleImages.ts'
import {neighbour, samplePeople} from './samplePeople.ts'

const runners = 'sample-runners'

/** Worded as the back end's own notifications. */
const subjects = [
  {
    body: 'Søren Lund started a topic in Harbour Morning Runners.',
    deepLink: ZorviLinks.Topics_OneTopic(runners, 'sample-saturdays'),
    title: 'Saturday routes',
    type: 'Chat_NewTopic',
    userId: neighbour(15),
  },
  {
    body: 'Is new in Harbour Morning Runners. Say hello!',
    deepLink: ZorviLinks.Members_Profile(runners, neighbour(39)),
    title: 'Hana Novotná',
    type: 'Members_NewMember',
    userId: neighbour(39),
  },
  {
    body: '「Harbour Morning Runners」の新しいメンバーです。あいさつしてみましょう！',
    deepLink: ZorviLinks.Members_Profile(runners, neighbour(40)),
    title: '和田 直樹',
    type: 'Members_NewMember',
    userId: neighbour(40),
  },
  {
    body: 'This event was changed',
    deepLink: ZorviLinks.Event_Details(runners, 'sample-weekly'),
    title: 'Old Pier Run',
    type: 'Event_Changed',
  },
  {
    body: 'Here are **all** the photos 📸https://photos.example/s/8fK2?size=large&tag=cleanup#1\n\nWant one removed? Just tell me.',
    deepLink: ZorviLinks.Event_MediaAlbum({communityId: runners, eventId: 'sample-now'}),
    title: 'Rosa Mendes, Harbour Clean-up Morning',
    type: 'Chat_NewMessage',
    userId: neighbour(19),
  },
] as const satisfies readonly Partial<InboxNotification>[]

/** Adds inbox notifications of several types, two banners and a muted topic for the sample leader. */
export function addSampleNews({database, storageOrigin}: World) {
  const {leader} = samplePeople
  const now = Date.now()
  const groupPicture = {
    imageAlt: 'Harbour Morning Runners',
    imageUri: storageOrigin + groupPicturePaths('harbour').iconUrl,
  }
  const items = Array.from({length: 40}, (_, index) => {
    const subject = subjects[index % subjects.length]!
    const item = {
      ...('userId' in subject ? {senderId: subject.userId} : groupPicture),
      ...subject,
      lastModifiedAt: now - (index + 1) * 7 * HOUR,
      ...(index > 3 && {lastReadAt: now - index * 5 * HOUR}),
    }
    return [`sample_${String(index).padStart(2, '0')}`, item] as const
  })
  const inbox = Object.fromEntries<Record<string, unknown>>(items)
  Object.assign(inbox.sample_02!, {minCodeVersion: 1_000_000})
  const rides = `threadState/${leader.userId}/sample-runners/sample-carpool`
  database.write({
    [`${rides}/notificationSettings/newMessages`]: {enabled: false, timestamp: now},
    [`inbox/notifications/${leader.userId}`]: inbox,
    [`notifications/inApp/${leader.userId}`]: {
      'sample-banner-garden': {
        action: 'DeepLink',
        deepLink: ZorviLinks.GroupSettings('sample-garden'),
        priority: 10,
        textLine1: 'Two people wait for an answer',
        textLine2: 'Open the garden',
        timestampCreated: now - HOUR,
        trigger: {communityId: 'sample-garden', rateLimitDays: 7},
      },
      'sample-banner-website': {
        action: 'Url',
        priority: 1,
        textLine1: 'How do other leaders welcome people?',
        textLine2: 'Read their answers',
        timestampCreated: now - 2 * HOUR,
        url: 'https://example.com/welcome',
      },
    },
  })
}
