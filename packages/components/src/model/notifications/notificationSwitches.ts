import type {NotificationChannelId} from './notificationChannels'

/**
 * The notification channels that a user can turn off one by one. Those of a group can only be turned off
 * together. `field` is the name in the store, `setting` the one in analytics.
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

export type SwitchedChannel = keyof typeof notificationSwitches
export type SwitchField = (typeof notificationSwitches)[SwitchedChannel]['field']

export const switchedChannels = Object.keys(notificationSwitches) as SwitchedChannel[]
