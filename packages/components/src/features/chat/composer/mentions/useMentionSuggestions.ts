import {useContext, useEffect} from 'react'
import type {MessageMentions} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {AttachChatMembersListener, attachThreadMembersListener} from '@/model/chat/content/members'
import {ThreadTypeUtils} from '@/model/chat/threadTypes'
import {FilterMemberByName} from '@/model/members/FilterMemberByName'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useCanAnnounce} from './useCanAnnounce'
import {isPrivateThread, useThreadMentionsAudience} from './useThreadMentionsAudience'

/** Whom the person may mean by what stands after the at-sign, and whether by everybody. */
export const useMentionSuggestions = (keyword: string, mentions: MessageMentions) => {
  const dispatch = useAppDispatch()
  const {communityId, thread, threadId, threadType, userId} = useContext(ChatScreenContext)
  const audience = useThreadMentionsAudience(thread)
  const canAnnounce = useCanAnnounce()
  const isAsking = keyword !== ''
  const isPrivate = isPrivateThread(thread ?? {})

  useEffect(() => {
    if (!isAsking) return
    // They also tell who moderates the conversation, and may call everybody.
    if (ThreadTypeUtils.UsesChatCollections(threadType)) {
      dispatch(AttachChatMembersListener(threadId))
    } else if (communityId) dispatch(attachThreadMembersListener(communityId, threadId))
    if (!isPrivate && communityId) {
      void dispatch(MembersFirebase.AttachCommunityMembersListeners(communityId))
    }
  }, [communityId, dispatch, isAsking, isPrivate, threadId, threadType])

  if (!isAsking) return {offersAnnouncement: false, suggestions: []}
  const query = keyword.slice(1)
  const suggestions = audience.filter(
    person =>
      person.userId !== userId &&
      !mentions[person.userId] &&
      FilterMemberByName(person.fullName, query),
  )
  return {
    // A blank ends the only command that there is: by itself it opens nothing then.
    offersAnnouncement: canAnnounce && (suggestions.length > 0 || !query.includes(' ')),
    suggestions,
  }
}
