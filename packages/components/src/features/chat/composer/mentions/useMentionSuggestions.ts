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

/** The people whose names match the text after "@", and whether to suggest @announce. */
export const useMentionSuggestions = (keyword: string, mentions: MessageMentions) => {
  const dispatch = useAppDispatch()
  const {communityId, thread, threadId, threadType, userId} = useContext(ChatScreenContext)
  const audience = useThreadMentionsAudience(thread)
  const canAnnounce = useCanAnnounce()
  const hasKeyword = keyword !== ''
  const isPrivate = isPrivateThread(thread ?? {})

  useEffect(() => {
    if (!hasKeyword) return
    // Members are also needed to check whether the user is a moderator, who may use @announce.
    if (ThreadTypeUtils.UsesChatCollections(threadType)) {
      dispatch(AttachChatMembersListener(threadId))
    } else if (communityId) dispatch(attachThreadMembersListener(communityId, threadId))
    if (!isPrivate && communityId) {
      void dispatch(MembersFirebase.AttachCommunityMembersListeners(communityId))
    }
  }, [communityId, dispatch, hasKeyword, isPrivate, threadId, threadType])

  if (!hasKeyword) return {showsAnnounceCommand: false, suggestions: []}
  const query = keyword.slice(1)
  const suggestions = audience.filter(
    person =>
      person.userId !== userId &&
      !mentions[person.userId] &&
      FilterMemberByName(person.fullName, query),
  )
  return {
    // "announce" contains no space, so it can't match a text with one.
    showsAnnounceCommand: canAnnounce && (suggestions.length > 0 || !query.includes(' ')),
    suggestions,
  }
}
