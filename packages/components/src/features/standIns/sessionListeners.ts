import type {AppThunk} from '../store/thunk'

/** What a session follows for areas that are not built yet; each goes when its area lands. */
const follow = (_userId: string): AppThunk => doNothing
const doNothing = () => undefined

// Waits for the group content area.
export const WaiversFirebase = {AttachListenerForESignatureSummaryByUser: follow}
