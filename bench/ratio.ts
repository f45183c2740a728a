/** A result line. Ratios of two times in the same run are comparable between machines, unlike the times. */
export type Ratio = {atMost?: number; detail: string; ratio: number; label: string}

export const median = (values: number[]) =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]

/** Runs the work and returns its duration in ms. */
export const timeOf = async (work: () => unknown) => {
  const start = performance.now()
  await work()
  return performance.now() - start
}

const formatTime = (time: number) => `${time.toFixed(time < 10 ? 3 : 0)} ms`

export const compareTimes = (time: number, other: number) => ({
  detail: `${formatTime(time)} compared to ${formatTime(other)}`,
  ratio: time / other,
})

type Work = (turn: number) => unknown

/** Alternates between both, so that other load on the machine affects both. Warm-up turns aren't counted. */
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
