import {createAction, createReducer, isAnyOf} from '@reduxjs/toolkit'
import {SigningOutAction} from '@/model/auth/authActions'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import type {NotificationSetting} from '@/model/auth/settings/userSettingsRecord'
import type {ThreadNotificationSettings} from '@/model/chat/chatRecords'
import {
  ACTION_BULK_THREAD_STATE_PER_USER_UPDATED,
  ACTION_THREAD_STATE_PER_USER_UPDATED,
  ThreadStateLoaded,
  UserChatStateBatchLoaded,
} from '@/model/chat/threadsActions'
import {AppReset} from '@/model/store/appActions'
import type {InAppNotificationRecord} from './inAppNotificationRecord'
import {
  ChatNotificationChannel,
  CommunityNotificationChannel,
  EventNotificationChannel,
} from './notificationChannels'

/** The person's own switches by the name of their field; null until they have arrived. */
const channelOfField = {
  chatNewMemberNotifications: ChatNotificationChannel.NEW_MEMBERS,
  communityChatNewMessageNotifications: ChatNotificationChannel.NEW_COMMUNITY_MESSAGE,
  communityChatsMentionNotifications: ChatNotificationChannel.MENTIONS,
  communityNewMembersNotifications: CommunityNotificationChannel.NEW_MEMBER,
  communityNewTopicNotifications: CommunityNotificationChannel.NEW_TOPIC,
  eventDayOfReminderNotifications: EventNotificationChannel.DAY_OF_REMINDER,
  eventNewNotifications: EventNotificationChannel.NEW_EVENT,
  eventUpdatedNotifications: EventNotificationChannel.UPDATED_EVENT,
  eventWeeklyReminderNotifications: EventNotificationChannel.WEEKLY_REMINDER,
} as const

type ChannelField = keyof typeof channelOfField
const channelFields = Object.keys(channelOfField) as ChannelField[]

export type NotificationsState = Record<ChannelField, boolean | null> & {
  /** By thread id, as are the new messages below; absent: the person never chose. */
  chatNewMemberNotificationsPerThread: Record<string, boolean>
  emailsAll: boolean | null
  inAppNotifications: Record<string, InAppNotificationRecord>
  individualChatNewMessageNotifications: Record<string, boolean>
}

/** All banners that the back end has for the person just now. */
export const Notifications_InApp_Updated = createAction<Record<string, InAppNotificationRecord>>(
  'notifications/Notifications_InApp_Updated',
)

const initialState: NotificationsState = {
  chatNewMemberNotifications: null,
  chatNewMemberNotificationsPerThread: {},
  communityChatNewMessageNotifications: null,
  communityChatsMentionNotifications: null,
  communityNewMembersNotifications: null,
  communityNewTopicNotifications: null,
  emailsAll: null,
  eventDayOfReminderNotifications: null,
  eventNewNotifications: null,
  eventUpdatedNotifications: null,
  eventWeeklyReminderNotifications: null,
  inAppNotifications: {},
  individualChatNewMessageNotifications: {},
}

const keepChoice = (
  choices: Record<string, boolean>,
  threadId: string,
  setting: NotificationSetting | undefined,
) => {
  if (typeof setting?.enabled === 'boolean') choices[threadId] = setting.enabled
  else delete choices[threadId]
}

const keepThread = (
  state: NotificationsState,
  threadId: string,
  settings: ThreadNotificationSettings | null | undefined,
) => {
  keepChoice(state.individualChatNewMessageNotifications, threadId, settings?.newMessages)
  keepChoice(state.chatNewMemberNotificationsPerThread, threadId, settings?.newMembers)
}

export const NotificationsReducer = createReducer(initialState, builder =>
  builder
    .addCase(UserSettingsChanged, (state, {payload: {notificationSettings = {}}}) => {
      // The record comes whole: what it lacks was never chosen, or the choice was refused.
      for (const field of channelFields) {
        const setting = notificationSettings[channelOfField[field]]
        const isOn = typeof setting === 'object' ? setting.enabled : undefined
        state[field] = typeof isOn === 'boolean' ? isOn : null
      }
      const {emailsAll} = notificationSettings
      state.emailsAll = typeof emailsAll === 'boolean' ? emailsAll : null
    })
    .addCase(ThreadStateLoaded, (state, {payload: {chatState, threadId}}) =>
      keepThread(state, threadId, chatState.notificationSettings),
    )
    .addCase(UserChatStateBatchLoaded, (state, {payload: {chatStates}}) => {
      for (const [threadId, chatState] of Object.entries(chatStates)) {
        keepThread(state, threadId, chatState.notificationSettings)
      }
    })
    .addCase(ACTION_THREAD_STATE_PER_USER_UPDATED, (state, {payload: {threadId, threadState}}) =>
      keepThread(state, threadId, threadState.notificationSettings),
    )
    .addCase(ACTION_BULK_THREAD_STATE_PER_USER_UPDATED, (state, {payload}) => {
      for (const [threadId, threadState] of payload) {
        keepThread(state, threadId, threadState.notificationSettings)
      }
    })
    .addCase(Notifications_InApp_Updated, (state, {payload}) => {
      state.inAppNotifications = Object.fromEntries(
        Object.entries(payload).map(([id, record]) => [id, {...record, id}]),
      )
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
