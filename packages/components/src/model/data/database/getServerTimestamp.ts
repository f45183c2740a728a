import {FirebaseDatabase} from './FirebaseDatabase'

/** Until the first connection the client has no answer, however long one waits. */
const longestWait = 2000

const readOffset = () =>
  new Promise<number>(resolve => {
    const location = FirebaseDatabase().ref('.info/serverTimeOffset')
    const answer = (offset: number) => {
      clearTimeout(timer)
      location.off()
      resolve(offset)
    }
    const timer = setTimeout(() => answer(0), longestWait)
    location.on(
      'value',
      snapshot => answer(snapshot.val<number>() ?? 0),
      () => answer(0),
    )
  })

/** The device's clock, corrected by the database's. */
export const getServerTimestamp = async () => {
  const offset = await readOffset().catch(() => 0)
  return Date.now() + Math.round(offset)
}
