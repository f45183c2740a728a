import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import type {LoggingService} from '@/model/analytics/LoggingService'
import type {AuthRootState} from '@/model/auth/authSelectors'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import type {AppThunk} from '@/model/store/thunk'

type NewCommunity = {
  buildVariant: string
  communityId: string
  name: string
  /** Makes retries idempotent, so that only one group is created. */
  requestId: string
}

/** Returns the new group's id, or ''. */
export const FirebaseCreateCommunity =
  (payload: NewCommunity, logger: LoggingService): AppThunk<Promise<string>, AuthRootState> =>
  async dispatch => {
    void dispatch(IncrementUserInteraction(AnalyticsEvent.COMMUNITY_CREATED))
    const {data} = await FirebaseFunctionsCallable<{communityId?: string} | null>({
      logger,
      name: 'community-createCommunity',
      payload,
    })
    return data?.communityId ?? ''
  }
