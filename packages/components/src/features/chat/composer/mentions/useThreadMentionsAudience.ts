import {useContext, useMemo} from 'react'
import {useSelector} from 'react-redux'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {AllThreadMembersSelector} from '@/model/chat/threadsSelectors'
import {ChatSubType, ThreadTypeUtils} from '@/model/chat/threadTypes'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {IsPersonalEvent, IsPrivateEvent} from '@/model/events/rules/eventRights'
import {selectCommunityMembersByCommunityId} from '@/model/members/memberSelectors'
import type {RootState} from '@/model/store/RootState'
import {sortByName} from '@/translations/nameOrder'

export type MentionCandidate = {fullName: string; userId: string}

type PeopleById = Record<string, {fullName?: string}>

const listCandidates = (people: PeopleById): MentionCandidate[] =>
  sortByName(
    Object.entries(people).flatMap(([userId, {fullName}]) =>
      userId && fullName ? [{fullName, userId}] : [],
    ),
    ({fullName}) => fullName,
  )

const noPeople: PeopleById = {}

export const isPrivateThread = ({threadSubType, threadType = ''}: ThreadRecord) =>
  ThreadTypeUtils.IsPrivate(threadType) || threadSubType === ChatSubType.PRIVATE

/** The people who can be mentioned in a conversation, sorted by name. */
export const useThreadMentionsAudience = (thread: ThreadRecord | undefined) => {
  const {communityId} = useContext(ChatScreenContext)
  const [{event, eventAttendance}] = useContext(ActiveEventContext)
  const people = useSelector((state: RootState): PeopleById => {
    if (!thread) return noPeople
    if (IsPrivateEvent(event) || IsPersonalEvent(event)) return eventAttendance ?? noPeople
    return isPrivateThread(thread)
      ? (AllThreadMembersSelector(state)[thread.threadId ?? ''] ?? noPeople)
      : selectCommunityMembersByCommunityId(state, communityId)
  })
  return useMemo(() => listCandidates(people), [people])
}
