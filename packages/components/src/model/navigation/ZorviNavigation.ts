import type {AppZorviNavigation} from './AppZorviNavigation'

/** The app's navigation operations. */
export type ZorviNavigation = Pick<AppZorviNavigation, keyof AppZorviNavigation>
