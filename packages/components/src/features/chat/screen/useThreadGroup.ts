import {useSelector} from 'react-redux'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {AllThreadsSelector} from '@/model/chat/threadsSelectors'
import {selectEvent} from '@/model/events/eventsSelectors'
import {CommunityIds} from '@/model/events/rules/eventRights'
import type {RootState} from '@/model/store/RootState'

/** The group to which a conversation belongs, or within which the person sees it; '' for none. */
export const useThreadGroup = (threadId: string, givenId = '') =>
  useSelector((state: RootState) => {
    const {communityId} = AllThreadsSelector(state)[threadId] ?? {}
    if (communityId || givenId) return communityId || givenId
    // Several groups may share the chat of an event, so its record names none.
    const ownIds = selectActiveUserCommunityIds(state)
    return CommunityIds(selectEvent(state, threadId)).find(id => ownIds.includes(id)) ?? ''
  })
