import {mayReadThread} from '../../chat/chatRights.ts'
import type {ThreadAccess} from '../../chat/chatRights.ts'
import {findThread} from '../../chat/threads.ts'
import {FunctionError} from '../../FunctionError.ts'
import type {Person} from '../../signIn/Accounts.ts'
import {readId, requirePerson} from '../callable.ts'
import type {Call, Payload} from '../callable.ts'

export type CallerThreadAccess = ThreadAccess & {person: Person}

/**
 * Returns the conversation in the payload. The error is the same whether it doesn't exist or isn't
 * visible to the caller.
 */
export function requireThread(
  payload: Payload,
  call: Call,
  field = 'threadId',
): CallerThreadAccess {
  const person = requirePerson(call)
  const threadId = readId(payload, field)
  const {database} = call.world
  const thread = findThread(database, threadId)
  const access = thread && {database, person, thread, threadId}
  if (!access || !mayReadThread(access)) {
    throw new FunctionError('permission-denied', 'The caller can’t see this conversation')
  }
  return access
}
