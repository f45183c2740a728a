import {FirebaseDatabase} from './FirebaseDatabase'

/** Until the first connection the client has no answer, however long one waits. */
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

/** The device's clock, corrected by the database's. */
export const getServerTimestamp = async () => {
  const offset = await readOffset().catch(() => 0)
  return Date.now() + Math.round(offset)
}
