/** Decides when a modal may open and close. Only iOS needs to wait for other modals. */
export {useUnqueuedModal as useModalQueue} from './useUnqueuedModal'
