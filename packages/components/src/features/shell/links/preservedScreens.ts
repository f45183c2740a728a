import type {ScreenState} from '@/model/navigation/routeState'

/** In browsers, the JavaScript runtime ends with its page. */
export const preserveScreens = (_userId: string, _screens: ScreenState): void => undefined
export const getPreservedScreens = (_userId: string): ScreenState | undefined => undefined
