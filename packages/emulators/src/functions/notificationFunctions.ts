import {readId, readText, requirePerson} from './callable.ts'
import type {Call, Callables} from './callable.ts'

/** Ignores notifications that don't exist. */
const markRead = (call: Call, notificationId: string) => {
  const {userId} = requirePerson(call)
  const path = `inbox/notifications/${userId}/${notificationId}`
  const {database} = call.world
  if (database.read(path)) database.write({[`${path}/lastReadAt`]: {'.sv': 'timestamp'}})
  return null
}

export const notificationFunctions = {
  'inbox-markOneRead': (payload, call) => markRead(call, readId(payload, 'notificationId')),
  'inbox-markOneReadByType': (payload, call) =>
    markRead(call, `${readText(payload, 'type')}_${readId(payload, 'associatedId')}`),
} satisfies Callables
