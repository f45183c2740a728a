import {lazy, Suspense} from 'react'
import {NotFoundScreen} from './NotFoundScreen'

/** Loaded on demand, and excluded from store builds. */
const GalleryScreens = lazy(async () => ({
  default:
    process.env.EXPO_PUBLIC_BUILD_VARIANT === 'alpha'
      ? (await import('./gallery/GalleryScreens')).GalleryScreens
      : NotFoundScreen,
}))

/** The component gallery for developers: /developer/controls?group=buttons */
export function ControlsScreen() {
  return (
    <Suspense>
      <GalleryScreens />
    </Suspense>
  )
}
