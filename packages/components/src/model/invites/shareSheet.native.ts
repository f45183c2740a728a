import {Platform, Share} from 'react-native'

type ShareResult = {
  /** With what the person shared, where the system tells. */
  activity?: string
  outcome: 'copied' | 'dismissed' | 'shared'
}

export const openShareSheet = async (link: string, message = ''): Promise<ShareResult> => {
  const content =
    Platform.OS === 'ios'
      ? {url: link, ...(message && {message})}
      : {message: message ? `${message} ${link}` : link}
  const {action, activityType} = await Share.share(content)
  return action === Share.sharedAction
    ? {activity: activityType ?? undefined, outcome: 'shared'}
    : {outcome: 'dismissed'}
}
