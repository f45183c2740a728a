import type {
  NotificationSetting,
  NotificationSettingsRecord,
} from '../../../components/src/model/auth/settings/userSettingsRecord.ts'
import {notificationSwitches} from '../../../components/src/model/notifications/notificationSwitches.ts'
import type {Database} from '../database/Database.ts'

const directChatTypes = new Set(['chatDirect', 'support'])

/** Notifications without a switch of their own are sent even if the user has turned off the group's. */
const hasOwnSwitch = (channelId: string) => Object.hasOwn(notificationSwitches, channelId)
/**
 * New benefits have no switch of their own either, but turning off the group's notifications includes them.
 */
const isForAllMembers = ({notificationType}: Subject) => notificationType === 'Benefits_NewBenefit'

const chatCollections: Record<string, string> = {
  chatBenefit: 'benefit',
  chatDirect: 'direct',
  chatEvent: 'event',
  chatGroup: 'group',
  support: 'support',
}

/** Where the user's notification settings of a chat are stored. */
const chatSettingsPath = (
  userId: string,
  {communityId = '', threadId = '', threadType = ''}: Subject,
) => {
  const collection = chatCollections[threadType]
  if (collection) return `userChatState/${collection}/${userId}/${threadId}`
  return threadType === 'chatCommunity'
    ? `userChatState/community/${communityId}/${userId}/${threadId}`
    : `threadState/${userId}/${communityId}/${threadId}`
}

type Subject = {
  channelId: string
  communityId?: string
  notificationType?: string
  threadId?: string
  threadType?: string
}

const isEnabled = (setting: boolean | NotificationSetting | undefined) =>
  typeof setting === 'object' ? setting.enabled : undefined

export const hasMentionsOff = (database: Database, userId: string) =>
  database.read(`userSettings/${userId}/notificationSettings/chatsMentions/enabled`) === false

/** Whether the user has turned off all notifications of the group. */
export function hasMutedGroup(database: Database, userId: string, groupId: string) {
  const settings = database.read<NotificationSettingsRecord>(
    `userSettings/${userId}/groupSettings/${groupId}/notificationSettings`,
  )
  return settings !== null && !Object.values(settings).some(isEnabled)
}

/**
 * Whether the user gets a push. The chat's own switch wins over the channel's. Turning off a whole group wins
 * over both, except for chats that the user has turned on since.
 */
export function wantsPush(database: Database, userId: string, subject: Subject) {
  const {channelId, communityId, threadId, threadType = ''} = subject
  const own =
    database.read<NotificationSettingsRecord>(`userSettings/${userId}/notificationSettings`) ?? {}
  const name = channelId === 'chatsNewMembers' ? 'newMembers' : 'newMessages'
  const {enabled: isEnabledInChat, timestamp: changedAt = 0} =
    (threadId &&
      database.read<NotificationSetting>(
        `${chatSettingsPath(userId, subject)}/notificationSettings/${name}`,
      )) ||
    {}
  const ofGroup = `userSettings/${userId}/groupSettings/${communityId}/notificationSettings`
  const isTurnedOnSince =
    isEnabledInChat === true && changedAt > database.readNumber(`${ofGroup}/${channelId}/timestamp`)
  const isGroupOff = !!communityId && hasMutedGroup(database, userId, communityId)
  const isForGroupSwitch = hasOwnSwitch(channelId) || isForAllMembers(subject)
  if (isGroupOff && isForGroupSwitch && !isTurnedOnSince) return false
  if (threadId) {
    // New members are announced only to users who turned that on for the chat.
    if (channelId === 'chatsNewMembers')
      return isEnabledInChat === true && isEnabled(own[channelId]) !== false
    if (isEnabledInChat !== undefined) return isEnabledInChat
    if (directChatTypes.has(threadType)) return true
  }
  // Private group chats use the switch for group messages, as the settings screen shows.
  const isGroupChat = threadType === 'chatGroup' && channelId !== 'chatsMentions'
  return isEnabled(own[isGroupChat ? 'chatsNewCommunityMessage' : channelId]) ?? true
}
