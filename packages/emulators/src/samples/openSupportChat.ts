import {openChat} from '../chat/openChat.ts'
import type {Database} from '../database/Database.ts'

/** The sample user who answers for the support team. */
export const supportHelperId = 'sample-neighbour-31'

/** Every user has a support chat, which the app's "contact support" opens. */
export const openSupportChat = (database: Database, userId: string, createdAt = Date.now()) =>
  openChat(
    database,
    {chatType: 'support', createdAt},
    {moderatorIds: [supportHelperId], threadId: `sample-support-${userId}`, userIds: [userId]},
  )
