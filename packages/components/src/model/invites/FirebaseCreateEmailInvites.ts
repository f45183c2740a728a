import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import type {LoggingService} from '@/model/analytics/LoggingService'
import type {AuthRootState} from '@/model/auth/authSelectors'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import type {AppThunk} from '@/model/store/thunk'

type EmailInvites = {communityId: string; emails: readonly string[]; logger: LoggingService}

/** `heldBack` contains addresses that were invited recently or too often, and get no email this time. */
export type EmailInvitesAnswer = {heldBack?: string[]} | null

/** Invites people to a group by email. */
export const FirebaseCreateEmailInvites =
  ({
    communityId,
    emails,
    logger,
  }: EmailInvites): AppThunk<Promise<EmailInvitesAnswer>, AuthRootState> =>
  async dispatch => {
    const {data} = await FirebaseFunctionsCallable<EmailInvitesAnswer>({
      logger,
      name: 'invites-sendEmailInvites',
      payload: {communityId, emails},
    })
    void dispatch(IncrementUserInteraction(AnalyticsEvent.INVITE_EMAIL_SENT))
    return data
  }
