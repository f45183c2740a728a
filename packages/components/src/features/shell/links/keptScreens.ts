import type {ScreenState} from '@/model/navigation/routeState'

/** A page and its script end together. */
export const keepScreens = (_userId: string, _screens: ScreenState): void => undefined
export const findKeptScreens = (_userId: string): ScreenState | undefined => undefined
