import {openChat} from '../chat/openChat.ts'
import type {Database} from '../database/Database.ts'

/** Answers for the support team here. */
export const supportHelperId = 'sample-neighbour-31'

/** Everybody has one: the app's "contact support" leads there. */
export const openSupportChat = (database: Database, userId: string, createdAt = Date.now()) =>
  openChat(
    database,
    {chatType: 'support', createdAt},
    {moderatorIds: [supportHelperId], threadId: `sample-support-${userId}`, userIds: [userId]},
  )
