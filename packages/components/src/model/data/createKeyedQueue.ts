/**
 * Returns a function that runs tasks with the same key one after the other, even if one fails. If a task
 * takes longer than `timeout` milliseconds, the next one starts anyway.
 */
export const createKeyedQueue = (timeout = Infinity) => {
  const last = new Map<string, Promise<unknown>>()
  return <Answer>(key: string, run: () => Promise<Answer>): Promise<Answer> => {
    const start = (): {answer: Promise<Answer>; end: Promise<unknown>} => {
      const answer = run()
      const settled = answer.catch(() => undefined)
      if (timeout === Infinity) return {answer, end: settled}
      let timer: ReturnType<typeof setTimeout>
      const isTooLong = new Promise(resolve => {
        timer = setTimeout(resolve, timeout)
      })
      return {answer, end: Promise.race([settled.finally(() => clearTimeout(timer)), isTooLong])}
    }
    const turn = (last.get(key) ?? Promise.resolve()).then(start)
    const end = turn.then(started => started.end)
    last.set(key, end)
    void end.then(() => {
      if (last.get(key) === end) last.delete(key)
    })
    return turn.then(started => started.answer)
  }
}
