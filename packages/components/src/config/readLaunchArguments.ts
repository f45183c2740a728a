/** In a browser the test driver sets `launchArguments` on the page before the script runs. */
export const readLaunchArguments = (): Record<string, unknown> | undefined => {
  const given: unknown = Reflect.get(globalThis, 'launchArguments')
  return typeof given === 'object' && given !== null ? {...given} : undefined
}
