import {useSelector} from 'react-redux'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {AllThreadsSelector} from '@/model/chat/threadsSelectors'
import {selectEvent} from '@/model/events/eventsSelectors'
import {CommunityIds} from '@/model/events/rules/eventRights'
import type {RootState} from '@/model/store/RootState'

/** The group that a conversation belongs to, or in which the user sees it; '' for none. */
export const useThreadCommunityId = (threadId: string, routeCommunityId = '') =>
  useSelector((state: RootState) => {
    const {communityId} = AllThreadsSelector(state)[threadId] ?? {}
    if (communityId || routeCommunityId) return communityId || routeCommunityId
    // Several groups can share an event's chat, so its record has no group id.
    const ownIds = selectActiveUserCommunityIds(state)
    return CommunityIds(selectEvent(state, threadId)).find(id => ownIds.includes(id)) ?? ''
  })
