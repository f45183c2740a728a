import {FirebaseDatabase} from './FirebaseDatabase'
import {FirebaseDatabaseError} from './FirebaseDatabaseError'

/** Milliseconds that a line gets which is just being opened. */
const connectionTimeout = 2000

const isConnected = () =>
  new Promise<boolean>(resolve => {
    const line = FirebaseDatabase().ref('.info/connected')
    const finish = (isOpen: boolean) => {
      clearTimeout(timer)
      line.off()
      resolve(isOpen)
    }
    const timer = setTimeout(() => finish(false), connectionTimeout)
    line.on('value', snapshot => {
      if (snapshot.val()) finish(true)
    })
  })

const disconnected = () =>
  new FirebaseDatabaseError(
    Object.assign(new Error('The database can’t be reached'), {code: 'disconnected'}),
  )

export const requireConnection = async () => {
  if (!(await isConnected())) throw disconnected()
}

/** Reads for somebody who waits: without a line, or when it breaks, a plain read has no end. */
export const readWhileConnected = async <Value>(read: () => Promise<Value>) => {
  await requireConnection()
  const line = FirebaseDatabase().ref('.info/connected')
  const disconnection = new Promise<never>((_resolve, reject) =>
    line.on('value', snapshot => {
      if (!snapshot.val()) reject(disconnected())
    }),
  )
  try {
    return await Promise.race([read(), disconnection])
  } finally {
    line.off()
  }
}

/**
 * Runs a database write only while the back end can hear it, and fails otherwise. A plain write made
 * offline waits and happens by itself later, when the person may long have thought better of it.
 */
export const writeWhileConnected = async (write: () => Promise<unknown>) => {
  await requireConnection()
  await write()
}
