import type {MemberAndRolePickerState} from '@/features/members/picker/MemberAndRolePickerContext'
import type {ThreadMember} from '@/model/chat/chatRecords'
import {ThreadMemberType} from '@/model/chat/threadTypes'

type Members = Readonly<Record<string, ThreadMember>>
type Chosen = MemberAndRolePickerState['userIds']
type MemberList = keyof Chosen

/** The users that were added to (true) or removed from (false) each list of the form. */
export type MemberEdits = Partial<Record<MemberList, Readonly<Record<string, boolean>>>>

const memberLists = ['threadModerator', 'threadParticipant'] as const

const noUsers: ReadonlySet<string> = new Set()

const isModerator = (member?: ThreadMember) => member?.type === ThreadMemberType.MODERATOR

/** Applies the edits to the topic's current members, which may have changed meanwhile. */
export const applyEdits = (members: Members, edits: MemberEdits): Chosen =>
  Object.fromEntries(
    memberLists.map(list => {
      const listEdits = edits[list] ?? {}
      const current = Object.keys(members).filter(
        userId => isModerator(members[userId]) === (list === 'threadModerator'),
      )
      const added = Object.keys(listEdits).filter(userId => listEdits[userId])
      return [list, new Set([...current, ...added].filter(userId => listEdits[userId] !== false))]
    }),
  )

export const recordEdits = (edits: MemberEdits, before: Chosen, after: Chosen): MemberEdits =>
  Object.fromEntries(
    memberLists.map(list => {
      const [from, to] = [before[list] ?? noUsers, after[list] ?? noUsers]
      const added = [...to].filter(userId => !from.has(userId)).map(userId => [userId, true])
      const removed = [...from].filter(userId => !to.has(userId)).map(userId => [userId, false])
      return [list, {...edits[list], ...Object.fromEntries([...added, ...removed])}]
    }),
  )

/** The changes to send to the back end. */
export const findMemberChanges = (members: Members, chosen: Chosen) => {
  const moderators = chosen.threadModerator ?? noUsers
  const participants = chosen.threadParticipant ?? noUsers
  const currentIds = Object.keys(members)
  return {
    addedModeratorIds: [...moderators].filter(userId => !isModerator(members[userId])),
    addedUserIds: [...participants].filter(userId => !members[userId]),
    removedModeratorIds: currentIds.filter(
      userId => participants.has(userId) && isModerator(members[userId]),
    ),
    removedUserIds: currentIds.filter(
      userId => !participants.has(userId) && !moderators.has(userId),
    ),
  }
}
