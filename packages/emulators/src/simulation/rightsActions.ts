import type {PersonalInvite} from '../../../components/src/model/invites/personalInvite.ts'
import {clock} from './histories.ts'
import type {Pick, Step} from './histories.ts'
import {all, any, eventStart, ghost, names} from './RightsBook.ts'
import type {RightsScene} from './RightsScene.ts'

type Made = Omit<Step<RightsScene>, 'kind'>
/** Somebody does it, to somebody. */
export type Action = {
  kind: string
  make: (by: string, who: string, pick: Pick) => Made
  often: number
}

/** Which of the two groups, in the order of the book. */
const groupName = (at: number) => (at === 0 ? 'Walkers' : 'Singers')
const groupOf = (scene: RightsScene, at: number) => (at === 0 ? scene.walkers : scene.singers)

/** How people come into a group, and leave it. */
const ofMembers: Action[] = [
  {
    kind: 'joins',
    make: (_, who, pick) => {
      const at = pick([0, 0, 1])
      return {
        run: async scene => {
          const group = groupOf(scene, at)
          const asked = scene.read<object>(`userSettings/${scene.idOf(who)}/personalInviteIds`)
          const inviteId = Object.keys(asked ?? {}).find(
            id => scene.read(`invites/personal/${id}/communityId`) === group.id,
          )
          // An invitation holds as long as whoever sent it may invite.
          const holds = group.admits(group.invited.get(who) ?? '')
          const isInvited = all(holds, inviteId ? true : undefined)
          const isOpen = group.isResting()
            ? group.lastLeader === who
            : any(at === 0, group.members.has(who), isInvited)
          const may = all(!group.banned.has(who), isOpen)
          const data = {communityId: group.id, inviteId}
          if (await scene.tries(who, 'join', may, 'members-joinCommunity', data)) group.join(who)
        },
        words: `${who} joins the ${groupName(at)}`,
      }
    },
    often: 6,
  },
  {
    kind: 'invites to the group',
    make: (by, who) => ({
      run: async scene => {
        const {singers} = scene
        const userId = scene.idOf(who)
        await scene.ask(by, 'api-create', {communityId: singers.id, type: 'personalInvite', userId})
        const isSent = scene
          .list<PersonalInvite>('invites/personal')
          .some(each => each.type === 'personal' && each.communityId && isNew(each))
        if (!isSent) return
        const may = singers.admits(by) && !scene.isCut(by, who) && !singers.banned.has(who)
        scene.judge('invite', true, may)
        singers.invited.set(who, by)
      },
      words: `${by} invites ${who} to the Singers`,
    }),
    often: 2,
  },
  {
    kind: 'asks to join',
    make: (_, who) => ({
      run: async scene => {
        const {singers} = scene
        const isOutside = !singers.banned.has(who) && !singers.members.has(who)
        const may = isOutside && !singers.isResting()
        const data = {communityId: singers.id}
        if (await scene.tries(who, 'ask to join', may, 'members-requestToJoin', data)) {
          singers.asked.add(who)
        }
      },
      words: `${who} asks to join the Singers`,
    }),
    often: 2,
  },
  {
    kind: 'approves',
    make: by => ({
      run: async scene => {
        const {singers} = scene
        for (const who of names) {
          const data = {communityId: singers.id, prospectUserId: scene.idOf(who)}
          const may = singers.greets(by) && singers.asked.has(who)
          const call = 'members-approveCommunityProspect'
          if (await scene.tries(by, 'approve', may, call, data)) singers.join(who)
        }
      },
      words: `${by} approves whoever asks to join the Singers`,
    }),
    often: 3,
  },
  {
    kind: 'leaves',
    make: (by, who, pick) => {
      const at = pick([0, 0, 1])
      const what = pick(['leaves', 'is removed from', 'is banned from'] as const)
      return {
        run: async scene => {
          const group = groupOf(scene, at)
          const isOwn = what === 'leaves'
          const isBan = what === 'is banned from'
          if (!isOwn && by === who) return
          const [actor, may] = isOwn ? [who, undefined] : [by, group.leads(by)]
          const isDone = await scene.tries(
            actor,
            'remove others',
            may,
            isBan ? 'members-banMember' : 'api-remove',
            {
              communityId: group.id,
              memberId: scene.idOf(who),
              memberUserId: scene.idOf(who),
              type: 'communityMember',
            },
          )
          if (!isDone) return
          const isLost = at === 0 && (isBan || (!isOwn && group.members.has(who)))
          if (isLost) {
            scene.lostAt.set(who, clock.time)
            // Whom a leader has removed runs nothing any more, nor what is over, though they come back.
            const isOver = clock.time > eventStart
            for (const event of isOver ? scene.events : []) {
              if (event.group === group && !event.isDraft) event.hosts.delete(who)
            }
          }
          if (isBan) {
            for (const list of [group.asked, group.invited]) list.delete(who)
            group.banned.add(who)
            scene.desert(who, group)
          }
          scene.leave(group, who)
        },
        words: `${who} ${what} the ${groupName(at)}${what === 'leaves' ? '' : ` by ${by}`}`,
      }
    },
    often: 6,
  },
  {
    kind: 'is forgiven',
    make: (_, who, pick) => {
      const at = pick([0, 1])
      return {
        run: scene => {
          const group = groupOf(scene, at)
          scene.write({[`communityBans/${group.id}/${scene.idOf(who)}`]: null})
          group.banned.delete(who)
        },
        words: `the ${groupName(at)} forgive ${who}`,
      }
    },
    often: 1,
  },
  {
    kind: 'registers anew',
    make: (_, who) => ({
      run: async scene => {
        if ((await scene.ask(who, 'user-deleteAccount', {})).refused) return
        for (const group of scene.groups) {
          scene.leave(group, who)
          if (group.lastLeader === who) group.lastLeader = undefined
          for (const list of [group.asked, group.invited, group.signed]) list.delete(who)
          for (const [whom, by] of group.invited) if (by === who) group.invited.delete(whom)
        }
        for (const chat of scene.chats) {
          for (const list of [chat.named, chat.people]) list.delete(who)
          if (chat.founder === who) chat.founder = ghost
        }
        for (const {answers, hosts} of scene.events) {
          for (const list of [answers, hosts]) list.delete(who)
        }
        for (const block of scene.blocks) if (block.startsWith(who)) scene.blocks.delete(block)
        for (const pair of scene.met) if (pair.includes(who)) scene.met.delete(pair)
        scene.ids.set(ghost, scene.idOf(who))
        scene.ids.set(who, scene.idOf(who).replace('-in', '-again-in'))
        scene.register(who)
      },
      words: `${who} deletes their account, and registers anew`,
    }),
    often: 2,
  },
]

const isNew = ({creationTimestamp}: PersonalInvite) => creationTimestamp === clock.time

/** What leaders give, and take. */
const ofLeaders: Action[] = [
  {
    kind: 'asks to represent',
    make: (by, who, pick) => {
      const isAccepted = pick([true, true, false])
      return {
        run: async scene => {
          const {singers: group} = scene
          const may = group.leads(by) && group.members.has(who)
          const nomination = {group, may, what: 'nominate', who}
          const isAsked = {ambassadorStatus: 'pending'}
          if (!(await scene.changeMember(by, nomination, isAsked))) return
          const answer = {group, may: undefined, what: 'answer', who}
          const status = {ambassadorStatus: isAccepted ? 'active' : null}
          if (!(await scene.changeMember(who, answer, status))) return
          if (isAccepted) group.reps.add(who)
          else group.reps.delete(who)
        },
        words: `${by} asks ${who} to represent the Singers, who ${isAccepted ? 'accepts' : 'steps back'}`,
      }
    },
    often: 2,
  },
  {
    kind: 'chooses leaders',
    make: (by, who, pick) => {
      const at = pick([0, 0, 1])
      const isGiven = pick([true, false])
      return {
        run: async scene => {
          const group = groupOf(scene, at)
          const isSomeoneLeft = isGiven || group.leaders.size > 1 || !group.leads(who)
          const may = group.leads(by) && group.members.has(who) && isSomeoneLeft
          const change = {group, may, what: 'choose leaders', who}
          const list = isGiven ? 'addedRoleIds' : 'removedRoleIds'
          const data = {[list]: [scene.adminRoleId(group)]}
          if (!(await scene.changeMember(by, change, data))) return
          if (isGiven) group.leaders.add(who)
          else group.leaders.delete(who)
        },
        words: `${by} makes ${who} ${isGiven ? 'a' : 'no'} leader of the ${groupName(at)}`,
      }
    },
    often: 4,
  },
  {
    kind: 'gives or takes a role',
    make: (by, who, pick) => {
      const name = pick(['helpers', 'helpers', 'keepers'])
      const isGiven = pick([true, true, false])
      return {
        run: async scene => {
          const {walkers: group} = scene
          const {holders, id} = scene.role(name)
          const may = group.leads(by) && group.members.has(who)
          const data = {[isGiven ? 'addedRoleIds' : 'removedRoleIds']: [id]}
          const change = {group, may, what: 'give roles', who}
          if (!(await scene.changeMember(by, change, data))) return
          if (isGiven) holders.add(who)
          else if (holders.delete(who) && name === 'helpers') scene.lostAt.set(who, clock.time)
        },
        words: `${by} ${isGiven ? 'gives' : 'takes from'} ${who} the role “${name}”`,
      }
    },
    often: 6,
  },
  {
    kind: 'deletes a role',
    make: (by, _, pick) => {
      const name = pick(['helpers', 'keepers'])
      return {
        run: async scene => {
          const {roles, walkers} = scene
          const role = scene.role(name)
          const data = {communityId: walkers.id, roleId: role.id, type: 'role'}
          const may = walkers.leads(by)
          if (!(await scene.tries(by, 'delete roles', may, 'api-remove', data))) return
          // Whoever has registered for its events stays.
          for (const event of scene.events) {
            for (const [guest, answer] of event.answers) {
              answer.isAsked ||= event.role === role && role.holders.has(guest)
            }
          }
          role.holders.clear()
          roles.splice(roles.indexOf(role), 1)
          await scene.addRole(by, name)
        },
        words: `${by} deletes the role “${name}”, and makes a new one`,
      }
    },
    often: 1,
  },
  {
    kind: 'changes rights',
    make: (by, _, pick) => {
      const isOn = pick([true, false])
      const words = isOn ? 'gives the keepers' : 'takes from the keepers'
      return {run: scene => scene.setRights(by, isOn), words: `${by} ${words} their rights`}
    },
    often: 1,
  },
  {
    kind: 'makes a link',
    make: by => ({
      run: scene => {
        const {walkers} = scene
        const role = scene.role('helpers')
        const id = `link${clock.time}`
        const invite: PersonalInvite = {
          communityId: walkers.id,
          creationTimestamp: clock.time,
          deeplink: `/g/${walkers.id}`,
          owner: {name: by, userId: scene.idOf(by)},
          roleId: role.id,
          type: 'role',
        }
        const changes = {[`invites/personal/${id}`]: invite}
        if (scene.puts(by, 'make a role’s link', walkers.leads(by), changes)) {
          scene.link = {by, id, role, since: clock.time}
        }
      },
      words: `${by} makes a link that brings the role “helpers”`,
    }),
    often: 2,
  },
  {
    kind: 'deletes the links',
    make: by => ({
      run: async scene => {
        const {walkers} = scene
        const data = {roleId: scene.role('helpers').id, type: 'roleInvites'}
        const may = walkers.leads(by)
        if (await scene.tries(by, 'delete a role’s links', may, 'api-remove', data)) {
          scene.link = undefined
        }
      },
      words: `${by} deletes the links that bring the role “helpers”`,
    }),
    often: 1,
  },
  {
    kind: 'follows a link',
    make: (_, who) => ({
      run: async scene => {
        const {link, lostAt, roles, walkers} = scene
        if (!link) return
        const data = {communityId: walkers.id, inviteId: link.id}
        // What a leader took later doesn't come back by it.
        const isLeft = roles.includes(link.role)
        const isGiven = isLeft && link.since > (lostAt.get(who) ?? 0)
        // Where the role is gone, its link is none any more.
        const isOfUse =
          !isLeft || isGiven || !walkers.members.has(who) || link.role.holders.has(who)
        const may = !walkers.banned.has(who) && isOfUse
        if (!(await scene.tries(who, 'join', may, 'members-joinCommunity', data))) return
        walkers.join(who)
        if (isGiven) link.role.holders.add(who)
      },
      words: `${who} follows the newest link with a role`,
    }),
    often: 6,
  },
  {
    kind: 'writes a waiver',
    make: by => ({
      run: scene => {
        const {walkers} = scene
        if (walkers.waiverSince < Infinity) return
        const place = `eSignDocuments/byCommunity/${walkers.id}/waiver`
        const changes = {
          [`${place}/body`]: 'Mind the step',
          [`${place}/documentId`]: 'waiver',
          [`${place}/timestampCreated`]: {'.sv': 'timestamp'},
          [`${place}/title`]: 'Waiver',
          [`${place}/version`]: 1,
        }
        if (scene.puts(by, 'write a waiver', walkers.leads(by), changes)) {
          walkers.waiverSince = clock.time
        }
      },
      words: `${by} writes a waiver for the Walkers`,
    }),
    often: 1,
  },
  {
    kind: 'signs',
    make: (_, who) => ({
      run: async scene => {
        const {walkers} = scene
        const data = {communityId: walkers.id, documentId: 'waiver'}
        const isDone = await scene.tries(who, 'sign', undefined, 'waivers-saveESignature', data)
        if (isDone) walkers.signed.add(who)
      },
      words: `${who} signs the Walkers’ waiver`,
    }),
    often: 2,
  },
  {
    kind: 'opens or closes a group',
    make: (by, _, pick) => {
      const isPrivate = pick([true, false])
      return {
        run: scene => {
          const {walkers} = scene
          const changes = {[`communities/${walkers.id}/settings/isPrivate`]: isPrivate}
          if (scene.puts(by, 'open a group', walkers.leads(by), changes)) {
            walkers.isPrivate = isPrivate
          }
        },
        words: `${by} makes the Walkers ${isPrivate ? 'private' : 'public'}`,
      }
    },
    often: 1,
  },
]

export const groupActions = [...ofMembers, ...ofLeaders]
