/** Disables timing and counting calls of libraries, which slow down release builds. */
export const quietConsole = () => {
  for (const name of ['time', 'timeLog', 'timeEnd', 'count', 'countReset'] as const) {
    console[name] = () => undefined
  }
}
