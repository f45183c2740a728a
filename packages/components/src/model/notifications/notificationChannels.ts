/** The ids under which the back end sends its pushes, and most of them the names of a switch. */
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

export const IsThreadBasedNotificationChannel = (channelId: string) =>
  threadBased.includes(channelId)
export const IsCommunityBasedNotificationChannel = (channelId: string) =>
  communityBased.includes(channelId)
export const IsUserBasedNotificationChannel = (channelId: string) =>
  channelId === ChatNotificationChannel.MENTIONS

type ChannelGroup = {description?: string; id: string; name: string}
type Channel = {description: string; groupId: string; id: string; name: string}

/** What the phone's own settings list. Names and descriptions are English in every language. */
export const notificationChannelGroups: readonly ChannelGroup[] = [
  {
    description: "Important updates related to chats you've joined.",
    id: 'chat',
    name: 'Chat',
  },
  {
    description: "Important updates related to groups that you've joined.",
    id: 'group',
    name: 'Group',
  },
  {
    description: 'Important updates and reminders about your events.',
    id: 'events',
    name: 'Events',
  },
  {id: 'other', name: 'Other'},
]

const channel = (groupId: string, id: string, name: string, description: string): Channel => ({
  description,
  groupId,
  id,
  name,
})

const {MENTIONS, NEW_COMMUNITY_MESSAGE, NEW_MEMBERS, NEW_PRIVATE_MESSAGE} = ChatNotificationChannel
const {NEW_MEMBER, NEW_TOPIC} = CommunityNotificationChannel
const {DAY_OF_REMINDER, NEW_EVENT, UPDATED_EVENT, WEEKLY_REMINDER} = EventNotificationChannel

export const notificationChannels: readonly Channel[] = [
  channel('chat', NEW_COMMUNITY_MESSAGE, 'New group messages', "Only for topics you've joined."),
  channel('chat', NEW_PRIVATE_MESSAGE, 'New direct messages', 'Messages sent directly to you.'),
  channel('chat', MENTIONS, '@mentions', 'Messages that @mention you.'),
  channel('chat', NEW_MEMBERS, 'Others join chat', "Someone joins a chat you're in."),
  channel('group', NEW_MEMBER, 'New members join group', 'A new member joins your group.'),
  channel('group', NEW_TOPIC, 'New group topics', 'A new topic is created in your group.'),
  channel('events', NEW_EVENT, 'New events', 'A new event is created in your group.'),
  channel(
    'events',
    DAY_OF_REMINDER,
    'Day-of event reminders',
    'Early morning reminder for any events you might have today.',
  ),
  channel(
    'events',
    WEEKLY_REMINDER,
    'Weekly event reminders',
    'A weekly reminder of upcoming events.',
  ),
  channel(
    'events',
    UPDATED_EVENT,
    'Event updates',
    'Notifications for event changes such as location, date, and time.',
  ),
  channel(
    'other',
    GeneralNotificationChannel.MISCELLANEOUS_IMPORTANT,
    'Important notifications',
    'Various important notifications',
  ),
]

/** The channels that a person switches for themselves and, all at once, for a group. */
export const switchedChannels = [
  MENTIONS,
  NEW_COMMUNITY_MESSAGE,
  NEW_MEMBERS,
  NEW_MEMBER,
  NEW_TOPIC,
  DAY_OF_REMINDER,
  NEW_EVENT,
  UPDATED_EVENT,
  WEEKLY_REMINDER,
] as const
