import {t} from '@/translations/translate'

/** The channel ids in the back end's pushes. Most of them also name a notification setting. */
export const ChatNotificationChannel = {
  MENTIONS: 'chatsMentions',
  NEW_COMMUNITY_MESSAGE: 'chatsNewCommunityMessage',
  NEW_MEMBERS: 'chatsNewMembers',
  NEW_PRIVATE_MESSAGE: 'chatsNewPrivateMessage',
} as const
export const CommunityNotificationChannel = {
  NEW_MEMBER: 'communityNewMembers',
  NEW_TOPIC: 'communityNewTopics',
} as const
export const EventNotificationChannel = {
  DAY_OF_REMINDER: 'eventsDayOfReminder',
  NEW_EVENT: 'eventsNew',
  UPDATED_EVENT: 'eventsUpdated',
  WEEKLY_REMINDER: 'eventsWeeklyReminder',
} as const
export const GeneralNotificationChannel = {
  MISCELLANEOUS_IMPORTANT: 'miscellaneousImportant',
} as const

export type EventNotificationChannel =
  (typeof EventNotificationChannel)[keyof typeof EventNotificationChannel]

const threadBased: readonly string[] = [
  ChatNotificationChannel.NEW_COMMUNITY_MESSAGE,
  ChatNotificationChannel.NEW_MEMBERS,
  ChatNotificationChannel.NEW_PRIVATE_MESSAGE,
]
const communityBased: readonly string[] = [
  ...Object.values(CommunityNotificationChannel),
  ...Object.values(EventNotificationChannel),
]

/** @public */
export const IsThreadBasedNotificationChannel = (channelId: string) =>
  threadBased.includes(channelId)
/** @public */
export const IsCommunityBasedNotificationChannel = (channelId: string) =>
  communityBased.includes(channelId)
/** @public */
export const IsUserBasedNotificationChannel = (channelId: string) =>
  channelId === ChatNotificationChannel.MENTIONS

const {MENTIONS, NEW_COMMUNITY_MESSAGE, NEW_MEMBERS, NEW_PRIVATE_MESSAGE} = ChatNotificationChannel
const {NEW_MEMBER, NEW_TOPIC} = CommunityNotificationChannel
const {DAY_OF_REMINDER, NEW_EVENT, UPDATED_EVENT, WEEKLY_REMINDER} = EventNotificationChannel

/** The channels in the order in which Android's settings list them. */
const channelIdsByGroup = {
  chat: [NEW_COMMUNITY_MESSAGE, NEW_PRIVATE_MESSAGE, MENTIONS, NEW_MEMBERS],
  group: [NEW_MEMBER, NEW_TOPIC],
  events: [NEW_EVENT, DAY_OF_REMINDER, WEEKLY_REMINDER, UPDATED_EVENT],
  other: [GeneralNotificationChannel.MISCELLANEOUS_IMPORTANT],
} as const

export type NotificationChannelId =
  (typeof channelIdsByGroup)[keyof typeof channelIdsByGroup][number]

export const notificationChannelIds: readonly string[] = Object.values(channelIdsByGroup).flat()

export const describeChannelGroups = () => [
  ...(['chat', 'group', 'events'] as const).map(id => ({
    description: t(`notificationChannels:${id}.description`),
    id,
    name: t(`notificationChannels:${id}.name`),
  })),
  {id: 'other', name: t('notificationChannels:other.name')},
]

export const describeChannels = () =>
  Object.entries(channelIdsByGroup).flatMap(([groupId, ids]) =>
    ids.map(id => ({
      description: t(`notificationChannels:${id}.description`),
      groupId,
      id,
      name: t(`notificationChannels:${id}.name`),
    })),
  )
