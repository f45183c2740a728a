import {chooseUsers} from '@/features/members/picker/MemberAndRolePickerContext'
import type {ThreadMember} from '@/model/chat/chatRecords'
import {applyEdits, findMemberChanges, type MemberEdits, noteEdits} from './memberEdits'

const member: ThreadMember = {type: 'member'}
const moderator: ThreadMember = {type: 'moderator'}
const none = {
  addedModeratorIds: [],
  addedUserIds: [],
  removedModeratorIds: [],
  removedUserIds: [],
}

/** The lists that somebody chooses, one after the other, while the topic is as it was at first. */
const edit = (
  members: Record<string, ThreadMember>,
  ...choices: [list: 'threadModerator' | 'threadParticipant', userIds: string[]][]
) =>
  choices.reduce<MemberEdits>((edits, [list, userIds]) => {
    const before = applyEdits(members, edits)
    const after = chooseUsers(list, userIds)({roleIds: {}, userIds: before})
    return noteEdits(edits, before, after.userIds)
  }, {})
const save = (members: Record<string, ThreadMember>, edits: MemberEdits) =>
  findMemberChanges(members, applyEdits(members, edits))

const people = {ann: member, ben: member, mod: moderator}

it.each([
  ['nothing when nothing was chosen', edit(people), none],
  [
    'who was added and who was taken out',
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

it('leaves alone who came or left while the editor was open', () => {
  const edits = edit(people, ['threadParticipant', ['ann', 'ben', 'cleo']])
  const later = {ann: member, dora: member, mod: moderator}
  expect(save(later, edits)).toEqual({...none, addedUserIds: ['cleo']})
})
