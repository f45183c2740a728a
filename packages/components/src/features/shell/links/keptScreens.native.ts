import type {ScreenState} from '@/model/navigation/routeState'

let kept: {screens: ScreenState; userId: string} | undefined

/**
 * Phones take a window away and keep the script: for its memory, or since the display shows everything
 * larger. The next window begins where the last one ended.
 */
export const keepScreens = (userId: string, screens: ScreenState): void => {
  kept = {screens, userId}
}

export const findKeptScreens = (userId: string): ScreenState | undefined =>
  kept?.userId === userId ? kept.screens : undefined
