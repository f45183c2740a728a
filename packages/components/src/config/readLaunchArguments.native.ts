import {LaunchArguments} from 'react-native-launch-arguments'

/** On a phone the test driver passes them as it launches the app, which starts without them as well. */
export const readLaunchArguments = (): Record<string, unknown> | undefined => {
  try {
    return LaunchArguments.value<Record<string, unknown>>()
  } catch {
    return undefined
  }
}
