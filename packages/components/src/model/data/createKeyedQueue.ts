/**
 * Returns a function that runs tasks with the same key one after the other, even if one fails. If a task
 * takes longer than `timeout` milliseconds, the next one starts anyway.
 */
export const createKeyedQueue = (timeout = Infinity) => {
  const last = new Map<string, Promise<unknown>>()
  return <Result>(key: string, run: () => Promise<Result>): Promise<Result> => {
    const start = (): {result: Promise<Result>; end: Promise<unknown>} => {
      const result = run()
      const settled = result.catch(() => undefined)
      if (timeout === Infinity) return {result, end: settled}
      let timer: ReturnType<typeof setTimeout>
      const isTooLong = new Promise(resolve => {
        timer = setTimeout(resolve, timeout)
      })
      return {result, end: Promise.race([settled.finally(() => clearTimeout(timer)), isTooLong])}
    }
    const task = (last.get(key) ?? Promise.resolve()).then(start)
    const end = task.then(started => started.end)
    last.set(key, end)
    void end.then(() => {
      if (last.get(key) === end) last.delete(key)
    })
    return task.then(started => started.result)
  }
}
