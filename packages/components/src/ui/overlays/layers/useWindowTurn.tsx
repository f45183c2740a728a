/** When a window may open and close: only iPhones let it wait. */
export {useOwnTime as useWindowTurn} from './useOwnTime'
