/** One line of the table. Times differ from machine to machine, their ratio in one run hardly. */
export type Ratio = {atMost?: number; detail: string; ratio: number; what: string}

export const median = (values: number[]) =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]

/** Milliseconds that the work takes. */
export const timeOf = async (work: () => unknown) => {
  const start = performance.now()
  await work()
  return performance.now() - start
}

const inWords = (time: number) => `${time.toFixed(time < 10 ? 3 : 0)} ms`

export const compareTimes = (time: number, other: number) => ({
  detail: `${inWords(time)} against ${inWords(other)}`,
  ratio: time / other,
})

type Work = (turn: number) => unknown

/** Does both in turns, so that what else the machine does meets both. The first turns don't count. */
export const compareInTurns = async (
  work: Work,
  other: Work,
  {turns, warmUp = 0}: {turns: number; warmUp?: number},
) => {
  const times: number[] = []
  const otherTimes: number[] = []
  for (let turn = 0; turn < warmUp + turns; turn += 1) {
    const otherTime = await timeOf(() => other(turn))
    const time = await timeOf(() => work(turn))
    if (turn < warmUp) continue
    otherTimes.push(otherTime)
    times.push(time)
  }
  return compareTimes(median(times), median(otherTimes))
}
