import type {NotificationChannelId} from './notificationChannels'

/**
 * The notification channels that a user can turn on and off one by one. For a single group, the user can only
 * turn all of them on or off. `field` is the name in the store, `setting` the name in analytics.
 */
export const notificationSwitches = {
  chatsMentions: {field: 'communityChatsMentionNotifications', setting: 'chatsMentions'},
  chatsNewCommunityMessage: {
    field: 'communityChatNewMessageNotifications',
    setting: 'chatsNewMessages',
  },
  chatsNewMembers: {field: 'chatNewMemberNotifications', setting: 'chatsNewMembers'},
  communityNewMembers: {field: 'communityNewMembersNotifications', setting: 'communityNewMembers'},
  communityNewTopics: {field: 'communityNewTopicNotifications', setting: 'communityNewTopics'},
  eventsDayOfReminder: {
    field: 'eventDayOfReminderNotifications',
    setting: 'eventsDayOfReminder',
  },
  eventsNew: {field: 'eventNewNotifications', setting: 'eventsNew'},
  eventsUpdated: {field: 'eventUpdatedNotifications', setting: 'eventsUpdated'},
  eventsWeeklyReminder: {
    field: 'eventWeeklyReminderNotifications',
    setting: 'eventsWeeklyReminder',
  },
} as const satisfies Partial<Record<NotificationChannelId, {field: string; setting: string}>>

export type SwitchableChannel = keyof typeof notificationSwitches
export type SwitchField = (typeof notificationSwitches)[SwitchableChannel]['field']

export const switchableChannels = Object.keys(notificationSwitches) as SwitchableChannel[]
