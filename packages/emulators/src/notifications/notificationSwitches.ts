import type {
  NotificationSetting,
  NotificationSettingsRecord,
} from '../../../components/src/model/auth/settings/userSettingsRecord.ts'
import {notificationSwitches} from '../../../components/src/model/notifications/notificationSwitches.ts'
import type {Database} from '../database/Database.ts'

const directKinds = new Set(['chatDirect', 'support'])

/** What has no switch of its own no group silences. */
const hasSwitch = (channelId: string) => Object.hasOwn(notificationSwitches, channelId)
/** Except for what is told to a whole group. */
const isForWholeGroup = ({notificationType}: Subject) => notificationType === 'Benefits_NewBenefit'

const chatCollections: Record<string, string> = {
  chatBenefit: 'benefit',
  chatDirect: 'direct',
  chatEvent: 'event',
  chatGroup: 'group',
  support: 'support',
}

/** Where a person's own settings of a chat lie. */
const pathOfChat = (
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

/** Whether somebody wants a push: the chat's own switch wins, then the group's, then the channel's. */
export function wantsPush(database: Database, userId: string, subject: Subject) {
  const {channelId, communityId, threadId, threadType = ''} = subject
  const own =
    database.read<NotificationSettingsRecord>(`userSettings/${userId}/notificationSettings`) ?? {}
  const group = communityId
    ? database.read<NotificationSettingsRecord>(
        `userSettings/${userId}/groupSettings/${communityId}/notificationSettings`,
      )
    : null
  const isGroupOff = group !== null && !Object.values(group).some(isEnabled)
  if (isGroupOff && (hasSwitch(channelId) || isForWholeGroup(subject))) return false
  if (threadId) {
    const name = channelId === 'chatsNewMembers' ? 'newMembers' : 'newMessages'
    const chosen = database.read<NotificationSetting>(
      `${pathOfChat(userId, subject)}/notificationSettings/${name}`,
    )?.enabled
    // Who comes to a chat is told to those alone who asked for it there.
    if (channelId === 'chatsNewMembers')
      return chosen === true && isEnabled(own[channelId]) !== false
    if (chosen !== undefined) return chosen
    if (directKinds.has(threadType)) return true
  }
  // A private group chat follows the switch for messages, as its settings show.
  const ownId = threadType === 'chatGroup' ? 'chatsNewCommunityMessage' : channelId
  return isEnabled(own[ownId]) ?? true
}
