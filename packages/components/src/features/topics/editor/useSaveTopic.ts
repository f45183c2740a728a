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

/** Saves the changes of a topic's form. */
export const useSaveTopic = () => {
  const logger = useLoggingService()
  const {communityId, thread = {}, threadId, threadType, userId} = useContext(ChatScreenContext)
  const [
    {chatDescription, chatImage, chatName, roleIds},
    ,
    {baseValues, acceptConflict, storeSentValues},
  ] = useContext(EditChatContext)
  const [{userIds}] = useContext(MemberAndRolePickerContext)
  const members = useSelector(
    (state: ThreadsRootState) => AllThreadMembersSelector(state)[threadId],
  )
  const usesChat = ThreadTypeUtils.UsesChatCollections(threadType)
  const currentRoleIds = Object.keys(thread.roleIds ?? {})
  const appearance = {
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
    const threadInfo = {logger, threadId, threadType}
    if (!usesChat) {
      await FirebaseUpdateThread({
        ...threadInfo,
        ...appearance,
        baseValues: {
          heroImageUrl: baseValues.chatImage,
          name: baseValues.chatName,
          notes: baseValues.chatDescription,
        },
        communityId,
        userId,
      })
      return
    }
    await FirebaseUpdateGroupChat({
      ...threadInfo,
      ...people,
      asRead: {
        chatDescription: baseValues.chatDescription,
        chatImageUrl: baseValues.chatImage,
        chatName: baseValues.chatName,
        userIds: people.addedModeratorIds.filter(id => members?.[id]),
      },
      chatDescription: appearance.notes,
      chatImageUrl: appearance.imageUrl,
      chatName: appearance.name,
    })
  }
  const saveTopic = async () => {
    storeSentValues()
    try {
      await save()
    } catch (error) {
      if (refusalKey(error) === 'shared:changedMeanwhile') acceptConflict()
      throw error
    }
  }
  return {
    hasChanges:
      Object.values(appearance).some(text => text !== undefined) ||
      (usesChat && Object.values(people).some(({length}) => length > 0)),
    /** Members can be changed only after they have loaded. */
    isReady: !usesChat || members !== undefined,
    saveTopic,
  }
}
