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
