import {GetUserChatStateCollection, ThreadTypeUtils} from '@/model/chat/threadTypes'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import type {EventNotificationChannel} from './notificationChannels'
import {type SwitchableChannel, switchableChannels} from './notificationSwitches'

const settingOf = (enabled: boolean) => ({enabled, timestamp: FirebaseServerTimestamp()})

const writeSetting = (path: string, enabled: boolean) =>
  writeWhileConnected(() =>
    FirebaseDatabase()
      .ref()
      .update({[path]: settingOf(enabled)}),
  )

export const updateSwitch = (userId: string, channelId: SwitchableChannel, enabled: boolean) =>
  writeSetting(databasePath`/userSettings/${userId}/notificationSettings/${channelId}`, enabled)

const switchWriter = (channelId: SwitchableChannel) => (userId: string, enabled: boolean) =>
  updateSwitch(userId, channelId, enabled)

/** @public */
export const updateNotificationSettingsChatsMentions = switchWriter('chatsMentions')
/** @public */
export const updateNotificationSettingsChatsNewCommunityMessages = switchWriter(
  'chatsNewCommunityMessage',
)
/** @public */
export const updateNotificationSettingsChatsNewMembers = switchWriter('chatsNewMembers')
/** @public */
export const updateNotificationSettingsCommunityNewMembers = switchWriter('communityNewMembers')
/** @public */
export const updateNotificationSettingsCommunityNewTopics = switchWriter('communityNewTopics')
/** @public */
export const updateNotificationSettingsEvents: (
  userId: string,
  channelId: EventNotificationChannel,
  enabled: boolean,
) => Promise<void> = updateSwitch

/** One boolean turns all e-mails on or off. */
export const updateNotificationSettings_Email = (userId: string, enabled: boolean) =>
  writeWhileConnected(() =>
    FirebaseDatabase()
      .ref(databasePath`/userSettings/${userId}/notificationSettings/emailsAll`)
      .set(enabled),
  )

type GroupSwitch = {communityId: string; enabled: boolean; userId: string}

/** Turns all channels of a group on or off at once. */
export const updateCommunityNotificationSettings = ({communityId, enabled, userId}: GroupSwitch) =>
  writeWhileConnected(() =>
    FirebaseDatabase()
      .ref(databasePath`/userSettings/${userId}/groupSettings/${communityId}/notificationSettings`)
      .update(Object.fromEntries(switchableChannels.map(id => [id, settingOf(enabled)]))),
  )

type ThreadSwitch = GroupSwitch & {threadId: string; threadType: string}

/** Undefined for chats without stored settings. */
const pathOfThread = ({communityId, threadId, threadType, userId}: ThreadSwitch) => {
  if (ThreadTypeUtils.UsesChatCollections(threadType)) {
    const collection = GetUserChatStateCollection({chatType: threadType, communityId})
    return collection && `/${collection}${databasePath`/${userId}/${threadId}`}`
  }
  return communityId && databasePath`/threadState/${userId}/${communityId}/${threadId}`
}

const threadWriter = (name: 'newMembers' | 'newMessages') => async (thread: ThreadSwitch) => {
  const path = pathOfThread(thread)
  if (path) await writeSetting(`${path}/notificationSettings/${name}`, thread.enabled)
}

export const updateNotificationSettingsChatsNewMessagesPerThread = threadWriter('newMessages')
export const updateNotificationSettingsChatsNewMembersPerThread = threadWriter('newMembers')
