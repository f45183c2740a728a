import {chooseUsers} from '@/features/members/picker/MemberAndRolePickerContext'
import type {ThreadMember} from '@/model/chat/chatRecords'
import {applyEdits, findMemberChanges, type MemberEdits, recordEdits} from './memberEdits'

const member: ThreadMember = {type: 'member'}
const moderator: ThreadMember = {type: 'moderator'}
const none = {
  addedModeratorIds: [],
  addedUserIds: [],
  removedModeratorIds: [],
  removedUserIds: [],
}

/** Applies several selections one after the other, with unchanged members. */
const edit = (
  members: Record<string, ThreadMember>,
  ...choices: [list: 'threadModerator' | 'threadParticipant', userIds: string[]][]
) =>
  choices.reduce<MemberEdits>((edits, [list, userIds]) => {
    const before = applyEdits(members, edits)
    const after = chooseUsers(list, userIds)({roleIds: {}, userIds: before})
    return recordEdits(edits, before, after.userIds)
  }, {})
const save = (members: Record<string, ThreadMember>, edits: MemberEdits) =>
  findMemberChanges(members, applyEdits(members, edits))

const people = {ann: member, ben: member, mod: moderator}

it.each([
  ['nothing without edits', edit(people), none],
  [
    'added and removed members',
    edit(people, ['threadParticipant', ['ann', 'cleo']]),
    {...none, addedUserIds: ['cleo'], removedUserIds: ['ben']},
  ],
  [
    'a participant who becomes a moderator',
    edit(people, ['threadModerator', ['mod', 'ann']]),
    {...none, addedModeratorIds: ['ann']},
  ],
  [
    'a moderator who becomes a participant',
    edit(people, ['threadParticipant', ['ann', 'ben', 'mod']]),
    {...none, removedModeratorIds: ['mod']},
  ],
])('sends %s', (_, edits, changes) => expect(save(people, edits)).toEqual(changes))

it('keeps members who joined or left while the editor was open', () => {
  const edits = edit(people, ['threadParticipant', ['ann', 'ben', 'cleo']])
  const later = {ann: member, dora: member, mod: moderator}
  expect(save(later, edits)).toEqual({...none, addedUserIds: ['cleo']})
})
