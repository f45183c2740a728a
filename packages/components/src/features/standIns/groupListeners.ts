import type {AppThunk} from '../store/thunk'

/** What a group's members follow for areas that are not built yet; each goes when its area lands. */
const follow = (_communityId: string): AppThunk => doNothing
const doNothing = () => undefined

// Waits for the group content area.
export const WaiversFirebase = {GroupESignDocumentListener: follow}
