import type {LoggingService} from '@/model/analytics/LoggingService'
import {removeChatsOfGroup} from '@/model/chat/removeChatsOfGroup'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import type {AppThunk} from '@/model/store/thunk'
import {type CommunitiesRootState, selectActiveCommunityId} from '../communitiesSelectors'
import {ActiveCommunityChanged, UserLeftCommunity} from '../groupsActions'
import {detachGroupEvents, detachGroupListeners} from './detachGroupListeners'

/**
 * The groups that the user has left on this device, so that the app doesn't tell them that they were removed.
 */
export const groupsLeftOnThisDevice = new Set<string>()

export const FirebaseLeaveCommunity =
  (
    communityId: string,
    userId: string,
    logger: LoggingService,
    promptForFeedback = true,
  ): AppThunk<Promise<void>, Pick<CommunitiesRootState, 'communities'>> =>
  async (dispatch, getState) => {
    if (!communityId || !userId) {
      throw new Error(`cannot leave due to invalid params: ${userId}, ${communityId}`)
    }
    // The user settings change before the response arrives.
    groupsLeftOnThisDevice.add(communityId)
    try {
      await FirebaseFunctionsCallable({
        logger,
        name: 'api-remove',
        payload: {communityId, type: 'communityMember'},
      })
    } catch (error) {
      groupsLeftOnThisDevice.delete(communityId)
      throw error
    }
    dispatch(removeChatsOfGroup(communityId))
    dispatch(detachGroupEvents(communityId))
    const activeId = selectActiveCommunityId(getState())
    dispatch(UserLeftCommunity({communityId, promptForFeedback, userId}))
    // The user may have opened another group while the request was running.
    if (activeId !== communityId) dispatch(ActiveCommunityChanged(activeId))
    detachGroupListeners(communityId)
  }
