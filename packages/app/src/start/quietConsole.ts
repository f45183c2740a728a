/** Timing calls of libraries cost time in release builds and say nothing to anybody there. */
export const quietConsole = () => {
  for (const name of ['time', 'timeLog', 'timeEnd', 'count', 'countReset'] as const) {
    console[name] = () => undefined
  }
}
