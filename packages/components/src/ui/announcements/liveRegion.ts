import {Platform} from 'react-native'

/** For elements whose text `useAnnouncement` reads on iOS and web. Android reads live regions itself. */
export const liveRegion: object | undefined = Platform.select({
  android: {accessibilityLiveRegion: 'polite'},
})
