import type {AppZorviNavigation} from './AppZorviNavigation'

/** Where the app can go. What an operation answers, if anything, is for the store to dispatch. */
export type ZorviNavigation = Pick<AppZorviNavigation, keyof AppZorviNavigation>
