import type {LoggingService} from '../analytics/LoggingService'
import type {AppThunk} from '../store/thunk'

/** What a session follows for areas that are not built yet; each goes when its area lands. */
const follow = (_userId: string): AppThunk => doNothing
const doNothing = () => undefined

// Waits for the group content area.
export const WaiversFirebase = {AttachListenerForESignatureSummaryByUser: follow}

// Waits for the payments area.
export const PaymentsFirebase = {StripeSubscriptionsListener_ForActiveUser: follow}
export const StripeFirebase = {
  UserListener: (_userId: string, _logger: LoggingService): AppThunk => doNothing,
}
