import {FirebaseDatabase} from './FirebaseDatabase'

/** In milliseconds. The client knows no offset before it has connected for the first time. */
const offsetTimeout = 2000

const readOffset = () =>
  new Promise<number>(resolve => {
    const location = FirebaseDatabase().ref('.info/serverTimeOffset')
    const finish = (offset: number) => {
      clearTimeout(timer)
      location.off()
      resolve(offset)
    }
    const timer = setTimeout(() => finish(0), offsetTimeout)
    location.on(
      'value',
      snapshot => finish(snapshot.val<number>() ?? 0),
      () => finish(0),
    )
  })

/** The server's current time, estimated from the device's clock. */
export const getServerTimestamp = async () => {
  const offset = await readOffset().catch(() => 0)
  return Date.now() + Math.round(offset)
}
