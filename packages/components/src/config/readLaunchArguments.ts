/** In browsers, the test driver sets `globalThis.launchArguments` before the app's code runs. */
export const readLaunchArguments = (): Record<string, unknown> | undefined => {
  const given: unknown = Reflect.get(globalThis, 'launchArguments')
  return typeof given === 'object' && given !== null ? {...given} : undefined
}
