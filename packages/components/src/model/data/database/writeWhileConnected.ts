import {onlineManager} from '@tanstack/react-query'
import {FirebaseDatabase} from './FirebaseDatabase'
import {FirebaseDatabaseError} from './FirebaseDatabaseError'

/**
 * In milliseconds, as the connection may still be opening. Phones request an App Check token first, which can
 * take several seconds.
 */
const connectionTimeout = () => (onlineManager.isOnline() ? 10_000 : 2000)

const isConnected = (timeout: number) =>
  new Promise<boolean>(resolve => {
    const connection = FirebaseDatabase().ref('.info/connected')
    const readableRecord = FirebaseDatabase().ref('invites/personal/none')
    const finish = (isOpen: boolean) => {
      clearTimeout(timer)
      connection.off()
      readableRecord.off()
      resolve(isOpen)
    }
    const timer = setTimeout(() => finish(false), timeout)
    connection.on('value', snapshot => {
      if (snapshot.val()) finish(true)
      // Android disconnects after a minute without listeners, and listeners to `.info` don't count.
      else readableRecord.on('value', () => undefined)
    })
  })

const disconnected = () =>
  new FirebaseDatabaseError(
    Object.assign(new Error('The database can’t be reached'), {code: 'disconnected'}),
  )

export const requireConnection = async (timeout = connectionTimeout()) => {
  if (!(await isConnected(timeout))) throw disconnected()
}

/** Reads data, and rejects while offline or when the connection is lost. A plain read would wait forever. */
export const readWhileConnected = async <Value>(read: () => Promise<Value>) => {
  await requireConnection()
  const connection = FirebaseDatabase().ref('.info/connected')
  const disconnection = new Promise<never>((_resolve, reject) =>
    connection.on('value', snapshot => {
      if (!snapshot.val()) reject(disconnected())
    }),
  )
  try {
    return await Promise.race([read(), disconnection])
  } finally {
    connection.off()
  }
}

/**
 * Runs a database write, and rejects while offline. The client would queue the write and send it later, when
 * the user may no longer want it.
 */
export const writeWhileConnected = async (write: () => Promise<unknown>, timeout?: number) => {
  await requireConnection(timeout)
  await write()
}
