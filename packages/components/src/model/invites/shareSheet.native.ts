import {Platform, Share} from 'react-native'
import {withSystemWindow} from '@/model/device/systemWindows'

type ShareResult = {
  /** The app that the user has shared with, if the system reports it. */
  activity?: string
  outcome: 'copied' | 'dismissed' | 'shared'
}

export const openShareSheet = async (
  link: Promise<string> | string,
  message = '',
  /** Only used on iOS. */
  tintColor?: string,
): Promise<ShareResult> => {
  const address = await link
  const content =
    Platform.OS === 'ios'
      ? {url: address, ...(message && {message})}
      : {message: message ? `${message} ${address}` : address}
  const {action, activityType} = await withSystemWindow(() => Share.share(content, {tintColor}))
  return action === Share.sharedAction
    ? {activity: activityType ?? undefined, outcome: 'shared'}
    : {outcome: 'dismissed'}
}
