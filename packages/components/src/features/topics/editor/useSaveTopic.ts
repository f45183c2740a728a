import {useContext} from 'react'
import {useSelector} from 'react-redux'
import {MemberAndRolePickerContext} from '@/features/members/picker/MemberAndRolePickerContext'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {FirebaseUpdateGroupChat} from '@/model/chat/conversations'
import {AllThreadMembersSelector, type ThreadsRootState} from '@/model/chat/threadsSelectors'
import {ThreadTypeUtils} from '@/model/chat/threadTypes'
import {refusalKey} from '@/model/data/calls/refusals'
import {EditChatContext} from './EditChatContext'
import {FirebaseUpdateThread} from './FirebaseUpdateThread'
import {findMemberChanges} from './memberEdits'

const ifChanged = (text: string, stored = '') => (text === stored ? undefined : text)

/** Brings what the form holds to the back end, each kind of topic on its own way. */
export const useSaveTopic = () => {
  const logger = useLoggingService()
  const {communityId, thread = {}, threadId, threadType, userId} = useContext(ChatScreenContext)
  const [{chatDescription, chatImage, chatName, roleIds}, , {asRead, noteChange, noteSending}] =
    useContext(EditChatContext)
  const [{userIds}] = useContext(MemberAndRolePickerContext)
  const members = useSelector(
    (state: ThreadsRootState) => AllThreadMembersSelector(state)[threadId],
  )
  const usesChat = ThreadTypeUtils.UsesChatCollections(threadType)
  const currentRoleIds = Object.keys(thread.roleIds ?? {})
  const look = {
    imageUrl: ifChanged(chatImage, thread.heroImageUrl),
    name: ifChanged(chatName.trim(), thread.name),
    notes: ifChanged(chatDescription.trim(), thread.notes),
  }
  const people = {
    ...findMemberChanges(members ?? {}, userIds),
    addedRoleIds: roleIds.filter(roleId => !currentRoleIds.includes(roleId)),
    removedRoleIds: currentRoleIds.filter(roleId => !roleIds.includes(roleId)),
  }
  const save = async () => {
    const place = {logger, threadId, threadType}
    if (!usesChat) {
      await FirebaseUpdateThread({
        ...place,
        ...look,
        asRead: {
          heroImageUrl: asRead.chatImage,
          name: asRead.chatName,
          notes: asRead.chatDescription,
        },
        communityId,
        userId,
      })
      return
    }
    await FirebaseUpdateGroupChat({
      ...place,
      ...people,
      asRead: {
        chatDescription: asRead.chatDescription,
        chatImageUrl: asRead.chatImage,
        chatName: asRead.chatName,
        userIds: people.addedModeratorIds.filter(id => members?.[id]),
      },
      chatDescription: look.notes,
      chatImageUrl: look.imageUrl,
      chatName: look.name,
    })
  }
  const saveTopic = async () => {
    noteSending()
    try {
      await save()
    } catch (error) {
      if (refusalKey(error) === 'shared:changedMeanwhile') noteChange()
      throw error
    }
  }
  return {
    hasChanges:
      Object.values(look).some(text => text !== undefined) ||
      (usesChat && Object.values(people).some(({length}) => length > 0)),
    /** Before it is known who is in the topic, nobody can be put in or taken out. */
    isReady: !usesChat || members !== undefined,
    saveTopic,
  }
}
