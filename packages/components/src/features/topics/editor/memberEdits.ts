import type {MemberAndRolePickerState} from '@/features/members/picker/MemberAndRolePickerContext'
import type {ThreadMember} from '@/model/chat/chatRecords'
import {ThreadMemberType} from '@/model/chat/threadTypes'

type Members = Readonly<Record<string, ThreadMember>>
type Chosen = MemberAndRolePickerState['userIds']
type Entity = keyof Chosen

/** Whom somebody has put into a list (true) or taken out of it (false). */
export type MemberEdits = Partial<Record<Entity, Readonly<Record<string, boolean>>>>

const entities = ['threadModerator', 'threadParticipant'] as const

const nobody: ReadonlySet<string> = new Set()

const isModerator = (member?: ThreadMember) => member?.type === ThreadMemberType.MODERATOR

/** The topic's people as they are now, with the edits: others may come and go meanwhile. */
export const applyEdits = (members: Members, edits: MemberEdits): Chosen =>
  Object.fromEntries(
    entities.map(entity => {
      const own = edits[entity] ?? {}
      const current = Object.keys(members).filter(
        userId => isModerator(members[userId]) === (entity === 'threadModerator'),
      )
      const added = Object.keys(own).filter(userId => own[userId])
      return [entity, new Set([...current, ...added].filter(userId => own[userId] !== false))]
    }),
  )

export const noteEdits = (edits: MemberEdits, before: Chosen, after: Chosen): MemberEdits =>
  Object.fromEntries(
    entities.map(entity => {
      const [from, to] = [before[entity] ?? nobody, after[entity] ?? nobody]
      const added = [...to].filter(userId => !from.has(userId)).map(userId => [userId, true])
      const removed = [...from].filter(userId => !to.has(userId)).map(userId => [userId, false])
      return [entity, {...edits[entity], ...Object.fromEntries([...added, ...removed])}]
    }),
  )

/** What the back end is to change, so that the topic has the people of the lists. */
export const findMemberChanges = (members: Members, chosen: Chosen) => {
  const moderators = chosen.threadModerator ?? nobody
  const participants = chosen.threadParticipant ?? nobody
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
