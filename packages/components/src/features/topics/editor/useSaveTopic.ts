import {useContext} from 'react'
import {useSelector} from 'react-redux'
import {MemberAndRolePickerContext} from '@/features/members/picker/MemberAndRolePickerContext'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {FirebaseUpdateGroupChat} from '@/model/chat/conversations'
import {AllThreadMembersSelector, type ThreadsRootState} from '@/model/chat/threadsSelectors'
import {ThreadTypeUtils} from '@/model/chat/threadTypes'
import {EditChatContext} from './EditChatContext'
import {FirebaseUpdateThread} from './FirebaseUpdateThread'
import {findMemberChanges} from './memberEdits'

const ifChanged = (text: string, stored = '') => (text === stored ? undefined : text)

/** Brings what the form holds to the back end, each kind of topic on its own way. */
export const useSaveTopic = () => {
  const logger = useLoggingService()
  const {communityId, thread = {}, threadId, threadType, userId} = useContext(ChatScreenContext)
  const [{chatDescription, chatImage, chatName, roleIds}] = useContext(EditChatContext)
  const [{userIds}] = useContext(MemberAndRolePickerContext)
  const members = useSelector(
    (state: ThreadsRootState) => AllThreadMembersSelector(state)[threadId],
  )
  const usesChat = ThreadTypeUtils.UsesChatCollections(threadType)
  const saveTopic = async () => {
    const name = chatName.trim()
    const notes = chatDescription.trim()
    const place = {logger, threadId, threadType}
    const newName = ifChanged(name, thread.name)
    const newNotes = ifChanged(notes, thread.notes)
    const imageUrl = ifChanged(chatImage, thread.heroImageUrl)
    if (!usesChat) {
      const changes = {imageUrl, name: newName, notes: newNotes}
      await FirebaseUpdateThread({...place, ...changes, communityId, userId})
      return
    }
    const currentRoleIds = Object.keys(thread.roleIds ?? {})
    await FirebaseUpdateGroupChat({
      ...place,
      ...findMemberChanges(members ?? {}, userIds),
      addedRoleIds: roleIds.filter(roleId => !currentRoleIds.includes(roleId)),
      chatDescription: newNotes,
      chatImageUrl: imageUrl,
      chatName: newName,
      removedRoleIds: currentRoleIds.filter(roleId => !roleIds.includes(roleId)),
    })
  }
  /** Before it is known who is in the topic, nobody can be put in or taken out. */
  return {isReady: !usesChat || members !== undefined, saveTopic}
}
