import {askedTooOften, countUse} from '../callable.ts'
import type {Call} from '../callable.ts'
import type {PersonalPlace} from './requireThread.ts'

/** No lively conversation gets to these limits: a flood does, and so does whoever mails all day. */
export function countMessage(call: Call, {person, thread}: PersonalPlace, isAnnounced: boolean) {
  if (!call.world.rateLimiter.consume('messages', person.userId)) throw askedTooOften('too-fast')
  if (isAnnounced || thread.chatType === 'announcement') countUse(call, 'announcements')
}
