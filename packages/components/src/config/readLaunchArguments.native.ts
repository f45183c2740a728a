import {LaunchArguments} from 'react-native-launch-arguments'

/** On a phone the test driver passes them as it launches the app. */
export const readLaunchArguments = (): Record<string, unknown> | undefined =>
  LaunchArguments.value<Record<string, unknown>>()
