import {lazy, Suspense} from 'react'
import {NotFoundScreen} from './NotFoundScreen'

/** Nobody else downloads it in a browser, and builds for stores don't hold it. */
const GalleryScreens = lazy(async () => ({
  default:
    process.env.EXPO_PUBLIC_BUILD_VARIANT === 'alpha'
      ? (await import('./gallery/GalleryScreens')).GalleryScreens
      : NotFoundScreen,
}))

/** For those who draw screens: /developer/controls?group=buttons */
export function ControlsScreen() {
  return (
    <Suspense>
      <GalleryScreens />
    </Suspense>
  )
}
