/** Decides when a modal may open and close. Only iOS needs to wait for other modals. */
export {useOwnTime as useWindowTurn} from './useUnqueuedModal'
