import {Platform} from 'react-native'

/** For elements whose text `useAnnouncement` reads on iOS and web. Android reads live regions itself. */
export const liveRegion: object | undefined = Platform.select({
  // React Native removes collapsable views that draw nothing, and their live region with them.
  android: {accessibilityLiveRegion: 'polite', collapsable: false},
})
