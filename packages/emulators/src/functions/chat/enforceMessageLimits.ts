import {createRateLimitError, enforceLimit} from '../callable.ts'
import type {Call} from '../callable.ts'
import type {CallerThreadAccess} from './requireThread.ts'

/** These limits are far above normal use. They stop floods of messages and announcement e-mails. */
export function enforceMessageLimits(
  call: Call,
  {person, thread}: CallerThreadAccess,
  isAnnounced: boolean,
) {
  if (!call.world.rateLimiter.consume('messages', person.userId))
    throw createRateLimitError('too-fast')
  if (isAnnounced || thread.chatType === 'announcement') enforceLimit(call, 'announcements')
}
