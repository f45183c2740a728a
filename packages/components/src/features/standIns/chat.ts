import type {AppThunk} from '../store/thunk'

/** Waits for the chat area: no chat is open whose read mark could be kept. */
export const FirebaseMaybeUpdateThreadLastReadTimestamp = (): AppThunk<Promise<void>> => async () =>
  undefined
