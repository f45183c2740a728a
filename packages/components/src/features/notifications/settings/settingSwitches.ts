import {EventNotificationChannel} from '@/model/notifications/notificationChannels'
import * as selectors from '@/model/notifications/notificationSelectors'
import * as writers from '@/model/notifications/notificationSettings'

type Switch = {
  select: (state: selectors.NotificationsRootState) => boolean
  write: (userId: string, isOn: boolean) => Promise<void>
}

const eventSwitch = (channelId: EventNotificationChannel, select: Switch['select']): Switch => ({
  select,
  write: (userId, isOn) => writers.updateNotificationSettingsEvents(userId, channelId, isOn),
})

/** A person's own switches, under the names that analytics know. */
export const settingSwitches = {
  chatsMentions: {
    select: selectors.chatsMentionsNotificationsEnabledSelector,
    write: writers.updateNotificationSettingsChatsMentions,
  },
  chatsNewMembers: {
    select: selectors.chatsNewMembersNotificationsEnabledSelector,
    write: writers.updateNotificationSettingsChatsNewMembers,
  },
  chatsNewMessages: {
    select: selectors.chatsNewMessageNotificationsEnabledSelector,
    write: writers.updateNotificationSettingsChatsNewCommunityMessages,
  },
  communityNewMembers: {
    select: selectors.communityNewMemberNotificationsEnabledSelector,
    write: writers.updateNotificationSettingsCommunityNewMembers,
  },
  communityNewTopics: {
    select: selectors.communityNewTopicNotificationsEnabledSelector,
    write: writers.updateNotificationSettingsCommunityNewTopics,
  },
  emailsAll: {
    select: selectors.emailsAllEnabledSelector,
    write: writers.updateNotificationSettings_Email,
  },
  eventsDayOfReminder: eventSwitch(
    EventNotificationChannel.DAY_OF_REMINDER,
    selectors.eventDayOfReminderNotificationsEnabledSelector,
  ),
  eventsNew: eventSwitch(
    EventNotificationChannel.NEW_EVENT,
    selectors.eventNewNotificationsEnabledSelector,
  ),
  eventsUpdated: eventSwitch(
    EventNotificationChannel.UPDATED_EVENT,
    selectors.eventUpdatedNotificationsEnabledSelector,
  ),
  eventsWeeklyReminder: eventSwitch(
    EventNotificationChannel.WEEKLY_REMINDER,
    selectors.eventWeeklyReminderNotificationsEnabledSelector,
  ),
} satisfies Record<string, Switch>

export type SettingId = keyof typeof settingSwitches
