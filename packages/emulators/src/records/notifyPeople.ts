import type {World} from '../World.ts'
import {displayName, readSettings} from './people.ts'

export type News = {
  body: string
  /** one of the app's notification channels */
  channelId: string
  communityId?: string
  /** a path of the app */
  deepLink: string
  /** names the inbox item: news of one subject renew one item */
  inboxId?: string
  notificationType: string
  /** hears nothing of their own doing */
  senderId?: string
  threadId?: string
  threadType?: string
  title: string
  userIds: readonly string[]
}

/** The one door through which every area tells people something. */
export function notifyPeople(world: World, news: News) {
  const names = news.userIds
    .filter(userId => userId !== news.senderId)
    .map(userId => displayName(readSettings(world.database, userId)))
  if (names.length > 0) world.print(`Notice to ${names.join(', ')}: ${news.title}: ${news.body}`)
}
