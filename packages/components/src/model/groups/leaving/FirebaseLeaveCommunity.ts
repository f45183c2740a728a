import type {LoggingService} from '../../analytics/LoggingService'
import {forgetGroupThreads} from '../../chat/forgetGroupThreads'
import {FirebaseFunctionsCallable} from '../../data/calls/FirebaseFunctionsCallable'
import type {AppThunk} from '../../store/thunk'
import {UserLeftCommunity} from '../groupsActions'
import {detachGroupEvents, detachGroupListeners} from './detachGroupListeners'

export const FirebaseLeaveCommunity =
  (
    communityId: string,
    userId: string,
    logger: LoggingService,
    promptForFeedback = true,
  ): AppThunk<Promise<void>> =>
  async dispatch => {
    if (!communityId || !userId) {
      throw new Error(`cannot leave due to invalid params: ${userId}, ${communityId}`)
    }
    await FirebaseFunctionsCallable({
      isRepeatable: true,
      logger,
      name: 'api-remove',
      payload: {communityId, type: 'communityMember'},
    })
    dispatch(forgetGroupThreads(communityId))
    dispatch(detachGroupEvents(communityId))
    dispatch(UserLeftCommunity({communityId, promptForFeedback, userId}))
    detachGroupListeners(communityId)
  }
