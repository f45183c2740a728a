import {Platform} from 'react-native'

/** For what `useAnnouncement` reads aloud elsewhere: Android does it by itself. */
export const liveRegion: object | undefined = Platform.select({
  android: {accessibilityLiveRegion: 'polite'},
})
