import type {ScreenState} from '@/model/navigation/routeState'

let preserved: {screens: ScreenState; userId: string} | undefined

/**
 * Phones may destroy the app's window but keep its JavaScript runtime, to free memory or after a
 * change of the display size. The next window restores the open screens.
 */
export const preserveScreens = (userId: string, screens: ScreenState): void => {
  preserved = {screens, userId}
}

export const getPreservedScreens = (userId: string): ScreenState | undefined =>
  preserved?.userId === userId ? preserved.screens : undefined
