/** Runs what has the same key one after the other, whether the one before arrives or fails. */
export const createTurns = () => {
  const last = new Map<string, Promise<unknown>>()
  return <Answer>(key: string, run: () => Promise<Answer>): Promise<Answer> => {
    const turn = (last.get(key) ?? Promise.resolve()).then(run, run)
    last.set(key, turn)
    const forget = () => {
      if (last.get(key) === turn) last.delete(key)
    }
    turn.then(forget, forget)
    return turn
  }
}
