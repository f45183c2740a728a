import {LaunchArguments} from 'react-native-launch-arguments'

/**
 * On phones, the test driver passes the arguments when it launches the app. Without a test driver,
 * reading them throws.
 */
export const readLaunchArguments = (): Record<string, unknown> | undefined => {
  try {
    return LaunchArguments.value<Record<string, unknown>>()
  } catch {
    return undefined
  }
}
