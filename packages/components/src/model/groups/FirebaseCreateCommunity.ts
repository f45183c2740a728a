import {AnalyticsEvent} from '../analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '../analytics/counters'
import type {LoggingService} from '../analytics/LoggingService'
import type {AuthRootState} from '../auth/authSelectors'
import {FirebaseFunctionsCallable} from '../data/FirebaseFunctionsCallable'
import type {AppThunk} from '../store/thunk'
import {askUntilAnswered} from '../data/lostAnswers'

type NewCommunity = {
  buildVariant: string
  communityId: string
  name: string
  /** Asked again with the same one, the back end makes no second group. */
  requestId: string
}

/** Answers the new group's id, or ''. */
export const FirebaseCreateCommunity =
  (payload: NewCommunity, logger: LoggingService): AppThunk<Promise<string>, AuthRootState> =>
  async dispatch => {
    void dispatch(IncrementUserInteraction(AnalyticsEvent.COMMUNITY_CREATED))
    const {data} = await askUntilAnswered(() =>
      FirebaseFunctionsCallable<{communityId?: string} | null>({
        logger,
        name: 'community-createCommunity',
        payload,
      }),
    )
    return data?.communityId ?? ''
  }
