/*
 * Supplies the weighted random actions on the two groups, from joining and banning to roles, links
 * and waivers. `createStep` makes the random choices at once and puts them into the description,
 * while `run` looks up groups, roles and ids in the state it is given, because `reduceSteps`
 * replays the same steps on newly opened states. A typical `run` predicts from the model whether
 * the back end should permit the action, attempts it, and changes the model only if it went
 * through. The model must therefore follow each successful change exactly, or later predictions
 * are wrong.
 */
import type {PersonalInvite} from '../../../components/src/model/invites/personalInvite.ts'
import {clock} from './findViolations.ts'
import type {PickItem, Step} from './findViolations.ts'
import {allOf, anyOf, deletedUser, eventStart, userNames} from './AccessModel.ts'
import type {AccessState} from './AccessState.ts'

/**
 * The kind belongs to the action, so all steps created by one action share it, whatever their
 * parameters are.
 */
type ActionStep = Omit<Step<AccessState>, 'kind'>
/** Creates a step in which the user `by` acts, mostly on another user. */
export type Action = {
  /**
   * Together with the violated invariant, the kinds of a reduced run decide whether two violations
   * count as the same one.
   */
  kind: string
  /**
   * Has to make every random choice here and none in `run`, or a replayed step would do something
   * else than its description says.
   */
  createStep: (by: string, user: string, pick: PickItem) => ActionStep
  /**
   * How often the action is chosen in relation to the others.
   */
  weight: number
}

/**
 * Has to treat the index as `getGroup` does, or descriptions would name the wrong group.
 */
const getGroupName = (index: number) => (index === 0 ? 'Walkers' : 'Singers')
const getGroup = (state: AccessState, index: number) =>
  index === 0 ? state.walkers : state.singers

/** Joining and leaving groups. */
const membershipActions: Action[] = [
  {
    kind: 'joins',
    // Two of three steps concern the Walkers, index 0, which people can join without an
    // invitation.
    createStep: (_, user, pick) => {
      const index = pick([0, 0, 1])
      return {
        run: async state => {
          const group = getGroup(state, index)
          // The back end keys the invitations by id, so the one for this group is found by
          // comparing the `communityId` of each. The id stays undefined if there is none, and the
          // attempt is made all the same.
          const joinRequests = state.read<object>(
            `userSettings/${state.getUserId(user)}/personalInviteIds`,
          )
          const inviteId = Object.keys(joinRequests ?? {}).find(
            id => state.read(`invites/personal/${id}/communityId`) === group.id,
          )
          // An invitation is valid as long as its sender is allowed to invite.
          const isValid = group.hasAccess(group.invited.get(user) ?? '')
          // If the model knows a valid invitation but no id was found, the result is left open
          // with undefined instead of being predicted as a refusal.
          const isInvited = allOf(isValid, inviteId ? true : undefined)
          // An inactive group only takes back its last leader. Otherwise the Walkers are open to
          // everyone, while the Singers need a membership or an invitation. Example: a stranger
          // whose inviter has lost access to the Singers has `isValid` false, so the join should
          // be refused.
          const isOpen = group.isInactive()
            ? group.lastLeader === user
            : anyOf(index === 0, group.members.has(user), isInvited)
          // A ban outweighs everything else, even an invitation or having been the last leader.
          const expected = allOf(!group.banned.has(user), isOpen)
          const data = {communityId: group.id, inviteId}
          if (await state.attempt(user, 'join', expected, 'members-joinCommunity', data))
            group.join(user)
        },
        description: `${user} joins the ${getGroupName(index)}`,
      }
    },
    weight: 6,
  },
  {
    kind: 'invites to the group',
    // The result of the call isn't used here. Whether an invitation was sent is read from the
    // stored invitations instead.
    createStep: (by, user) => ({
      run: async state => {
        const {singers} = state
        const userId = state.getUserId(user)
        await state.callAs(by, 'api-create', {
          communityId: singers.id,
          type: 'personalInvite',
          userId,
        })
        // The clock moves on by a minute before each step, so an invitation with the current time
        // stems from this step and not from an earlier one.
        const isSent = state
          .list<PersonalInvite>('invites/personal')
          .some(each => each.type === 'personal' && each.communityId && isNew(each))
        if (!isSent) return
        const expected =
          singers.hasAccess(by) && !state.isBlocked(by, user) && !singers.banned.has(user)
        // Reached only if an invitation exists, so the actual outcome is passed as true. It must
        // not exist if the sender has no access, if there is a block between the two, or if the
        // user is banned.
        state.checkPermission('invite', true, expected)
        // Remembers the sender too, because the invitation is only valid while that person has
        // access. A later invitation replaces the earlier sender.
        singers.invited.set(user, by)
      },
      description: `${by} invites ${user} to the Singers`,
    }),
    weight: 2,
  },
  {
    kind: 'asks to join',
    createStep: (_, user) => ({
      run: async state => {
        const {singers} = state
        // Members and banned users are both expected to be refused, as is everyone while the group
        // is inactive.
        const isOutside = !singers.banned.has(user) && !singers.members.has(user)
        const expected = isOutside && !singers.isInactive()
        const data = {communityId: singers.id}
        if (await state.attempt(user, 'ask to join', expected, 'members-requestToJoin', data)) {
          singers.joinRequests.add(user)
        }
      },
      description: `${user} asks to join the Singers`,
    }),
    weight: 2,
  },
  {
    kind: 'approves',
    createStep: by => ({
      run: async state => {
        const {singers} = state
        // Tries all users, including those who never asked: for them the expected result is a
        // refusal. Each approval enters the model before the next user is tried.
        for (const user of userNames) {
          const data = {communityId: singers.id, prospectUserId: state.getUserId(user)}
          const expected = singers.isLeaderOrRep(by) && singers.joinRequests.has(user)
          const call = 'members-approveCommunityProspect'
          if (await state.attempt(by, 'approve', expected, call, data)) singers.join(user)
        }
      },
      description: `${by} approves all requests to join the Singers`,
    }),
    weight: 3,
  },
  {
    kind: 'leaves',
    // Covers three ways out of a group, which share one kind, so violations that differ only in
    // the way out are grouped together.
    createStep: (by, user, pick) => {
      const index = pick([0, 0, 1])
      const action = pick(['leaves', 'is removed from', 'is banned from'] as const)
      return {
        run: async state => {
          const group = getGroup(state, index)
          const isOwn = action === 'leaves'
          const isBan = action === 'is banned from'
          // Removing or banning oneself is skipped, since leaving is an action of its own.
          if (!isOwn && by === user) return
          // Someone who leaves acts for themselves, and no outcome is predicted. For a removal or
          // ban, only leaders are expected to succeed.
          const [actor, expected] = isOwn ? [user, undefined] : [by, group.isLeader(by)]
          const isDone = await state.attempt(
            actor,
            'remove others',
            expected,
            isBan ? 'members-banMember' : 'api-remove',
            {
              communityId: group.id,
              memberId: state.getUserId(user),
              memberUserId: state.getUserId(user),
              type: 'communityMember',
            },
          )
          if (!isDone) return
          // Computed before `state.leave`, as it depends on who is a member now. Only the Walkers
          // have roles with links. A ban counts even for people who aren't members, a removal only
          // for members, and leaving by oneself never does.
          const isLost = index === 0 && (isBan || (!isOwn && group.members.has(user)))
          if (isLost) {
            // Role links compare this time with their own creation: one created earlier no longer
            // gives this user the role.
            state.roleLostAt.set(user, clock.time)
            // A host removed by a leader is no longer a host, even of past events.
            const isOver = clock.time > eventStart
            // Before the event starts, the list is empty and hosts are left alone here. Drafts
            // keep their hosts in either case.
            for (const event of isOver ? state.events : []) {
              if (event.group === group && !event.isDraft) event.hosts.delete(user)
            }
          }
          if (isBan) {
            // A ban also ends what was still open: after an unban, the user needs a new request or
            // invitation for the Singers.
            for (const list of [group.joinRequests, group.invited]) list.delete(user)
            group.banned.add(user)
            state.closeUnanswered(user, group)
          }
          state.leave(group, user)
        },
        description: `${user} ${action} the ${getGroupName(index)}${action === 'leaves' ? '' : ` by ${by}`}`,
      }
    },
    weight: 6,
  },
  {
    kind: 'is unbanned',
    // Lifts the ban by writing to the database directly, so no permission is predicted or checked.
    createStep: (_, user, pick) => {
      const index = pick([0, 1])
      return {
        run: state => {
          const group = getGroup(state, index)
          // Writing null deletes the entry. The user doesn't become a member again by this and has
          // to join anew.
          state.write({[`communityBans/${group.id}/${state.getUserId(user)}`]: null})
          group.banned.delete(user)
        },
        description: `${user} is no longer banned from the ${getGroupName(index)}`,
      }
    },
    weight: 1,
  },
  {
    kind: 'replaces the account',
    // Deletes the account and registers the same name under a new id, to show whether anything of
    // the old account carries over to the new one.
    createStep: (_, user) => ({
      run: async state => {
        // If the deletion fails, the account still exists, so the model must stay as it is.
        if ((await state.callAs(user, 'user-deleteAccount', {})).error) return
        for (const group of state.groups) {
          state.leave(group, user)
          // The new account is a stranger to the group, so it can't reopen an inactive group as
          // its last leader.
          if (group.lastLeader === user) group.lastLeader = undefined
          for (const list of [group.joinRequests, group.invited, group.signers]) list.delete(user)
          // Invitations sent by the deleted user lapse as well. Deleting entries of a map while
          // iterating over it is allowed in JavaScript.
          for (const [invitedUser, by] of group.invited)
            if (by === user) group.invited.delete(invitedUser)
        }
        // Chats outlive their founder, so the founder becomes the placeholder for deleted users
        // instead of being emptied.
        for (const chat of state.chats) {
          for (const list of [chat.addedUsers, chat.participants]) list.delete(user)
          if (chat.founder === user) chat.founder = deletedUser
        }
        for (const {answers, hosts} of state.events) {
          for (const list of [answers, hosts]) list.delete(user)
        }
        // Only entries that begin with the name are dropped, so those that name the user second
        // stay. Contacts go whichever side the user is on.
        for (const block of state.blocks) if (block.startsWith(user)) state.blocks.delete(block)
        for (const pair of state.contacts) if (pair.includes(user)) state.contacts.delete(pair)
        // Has to come before the next line: the placeholder takes over the old id, which is then
        // replaced for the name.
        state.ids.set(deletedUser, state.getUserId(user))
        // Gives an id that wasn't used before, even after several deletions: “x-in” becomes
        // “x-again-in”, then “x-again-again-in”.
        state.ids.set(user, state.getUserId(user).replace('-in', '-again-in'))
        state.register(user)
      },
      description: `${user} deletes their account and creates a new one`,
    }),
    weight: 2,
  },
]

/**
 * Declared after the actions that use it, which works because they call it only when a step runs.
 */
const isNew = ({creationTimestamp}: PersonalInvite) => creationTimestamp === clock.time

/** Roles, invitation links, waivers and settings. */
const leaderActions: Action[] = [
  {
    kind: 'nominates a group rep',
    // Combines two changes by two people: the leader sets the status to pending, then the
    // nominated member answers. If the first fails, there is nothing to answer.
    createStep: (by, user, pick) => {
      const isAccepted = pick([true, true, false])
      return {
        run: async state => {
          const {singers: group} = state
          const expected = group.isLeader(by) && group.members.has(user)
          const nomination = {action: 'nominate group reps', expected, group, user}
          const pendingStatus = {ambassadorStatus: 'pending'}
          if (!(await state.changeMember(by, nomination, pendingStatus))) return
          // The answer has no predicted outcome, unlike the nomination.
          const answer = {group, expected: undefined, action: 'answer nominations', user}
          const status = {ambassadorStatus: isAccepted ? 'active' : null}
          if (!(await state.changeMember(user, answer, status))) return
          // Declining also takes the position from someone who was a rep before the nomination.
          if (isAccepted) group.reps.add(user)
          else group.reps.delete(user)
        },
        description: `${by} nominates ${user} as a group rep of the Singers, and ${user} ${isAccepted ? 'accepts' : 'declines'}`,
      }
    },
    weight: 2,
  },
  {
    kind: 'chooses leaders',
    createStep: (by, user, pick) => {
      const index = pick([0, 0, 1])
      const isGiven = pick([true, false])
      return {
        run: async state => {
          const group = getGroup(state, index)
          // A group can't lose its last leader this way. Example: with one leader who removes
          // themselves, `isGiven` is false, the size is 1 and `isLeader` is true, so a refusal is
          // expected. Removing someone who isn't a leader leaves the leaders as they are and is
          // fine.
          const isSomeoneLeft = isGiven || group.leaders.size > 1 || !group.isLeader(user)
          const expected = group.isLeader(by) && group.members.has(user) && isSomeoneLeft
          const change = {group, expected, action: 'choose leaders', user}
          const list = isGiven ? 'addedRoleIds' : 'removedRoleIds'
          const data = {[list]: [state.getAdminRoleId(group)]}
          if (!(await state.changeMember(by, change, data))) return
          if (isGiven) group.leaders.add(user)
          else group.leaders.delete(user)
        },
        description: `${by} ${isGiven ? 'adds' : 'removes'} ${user} as a leader of the ${getGroupName(index)}`,
      }
    },
    weight: 4,
  },
  {
    kind: 'gives or takes a role',
    createStep: (by, user, pick) => {
      const name = pick(['helpers', 'helpers', 'keepers'])
      const isGiven = pick([true, true, false])
      return {
        run: async state => {
          const {walkers: group} = state
          const {holders, id} = state.findRole(name)
          // The user has to be a member of the Walkers, even if the role is only taken away.
          const expected = group.isLeader(by) && group.members.has(user)
          const data = {[isGiven ? 'addedRoleIds' : 'removedRoleIds']: [id]}
          const change = {group, expected, action: 'give roles', user}
          if (!(await state.changeMember(by, change, data))) return
          // `delete` returns true only if the user held the role, so taking it from others records
          // no loss. Only “helpers” has invitation links, so only its losses matter.
          if (isGiven) holders.add(user)
          else if (holders.delete(user) && name === 'helpers')
            state.roleLostAt.set(user, clock.time)
        },
        description: `${by} ${isGiven ? 'adds' : 'removes'} ${user} ${isGiven ? 'to' : 'from'} the role “${name}”`,
      }
    },
    weight: 6,
  },
  {
    kind: 'deletes a role',
    // The role comes back under the same name but as a new object, so that later steps find one
    // while links and events can still refer to the old one.
    createStep: (by, _, pick) => {
      const name = pick(['helpers', 'keepers'])
      return {
        run: async state => {
          const {roles, walkers} = state
          const role = state.findRole(name)
          const data = {communityId: walkers.id, roleId: role.id, type: 'role'}
          const expected = walkers.isLeader(by)
          if (!(await state.attempt(by, 'delete roles', expected, 'api-remove', data))) return
          // Registered users keep their places at the role's events.
          for (const event of state.events) {
            // Has to run before the holders are cleared, because it depends on who holds the role
            // at this moment.
            for (const [guest, answer] of event.answers) {
              answer.isInvited ||= event.role === role && role.holders.has(guest)
            }
          }
          // An older link or event can still point to this object, and must not find anyone
          // holding the deleted role.
          role.holders.clear()
          roles.splice(roles.indexOf(role), 1)
          await state.addRole(by, name)
        },
        description: `${by} deletes the role “${name}” and creates it again`,
      }
    },
    weight: 1,
  },
  {
    kind: 'changes permissions',
    createStep: (by, _, pick) => {
      const isOn = pick([true, false])
      const description = `${by} ${isOn ? 'adds' : 'removes'} the permissions of the role “keepers”`
      return {
        // The prediction and the update of the model are left to `setPermissions`.
        run: state => state.setPermissions(by, isOn),
        description,
      }
    },
    weight: 1,
  },
  {
    kind: 'creates a role link',
    createStep: by => ({
      run: state => {
        const {walkers} = state
        const role = state.findRole('helpers')
        // Unique within a run, because the clock advances before each step.
        const id = `link${clock.time}`
        const invite: PersonalInvite = {
          communityId: walkers.id,
          creationTimestamp: clock.time,
          deeplink: `/g/${walkers.id}`,
          owner: {name: by, userId: state.getUserId(by)},
          roleId: role.id,
          type: 'role',
        }
        // Links are made by a direct write to the database and not by a call, so `attemptWrite`
        // tests the access rules.
        const changes = {[`invites/personal/${id}`]: invite}
        if (state.attemptWrite(by, 'make a role’s link', walkers.isLeader(by), changes)) {
          // Only the newest link is kept in the model. Older ones may still exist in the database,
          // but no step opens them.
          state.roleLink = {by, id, role, since: clock.time}
        }
      },
      description: `${by} creates an invitation link with the role “helpers”`,
    }),
    weight: 2,
  },
  {
    kind: 'deletes the role links',
    createStep: by => ({
      run: async state => {
        const {walkers} = state
        const data = {roleId: state.findRole('helpers').id, type: 'roleInvites'}
        const expected = walkers.isLeader(by)
        // Other people than leaders are expected to fail, and the link then stays available to
        // later steps.
        if (await state.attempt(by, 'delete a role’s links', expected, 'api-remove', data)) {
          state.roleLink = undefined
        }
      },
      description: `${by} deletes the invitation links with the role “helpers”`,
    }),
    weight: 1,
  },
  {
    kind: 'opens a role link',
    createStep: (_, user) => ({
      run: async state => {
        const {roleLink, roleLostAt, roles, walkers} = state
        if (!roleLink) return
        const data = {communityId: walkers.id, inviteId: roleLink.id}
        // The link doesn't restore a role that a leader removed after it was created.
        const isLeft = roles.includes(roleLink.role)
        // Example: for a link created at minute 5, a loss at minute 3 doesn't matter, but a loss
        // at minute 7 means that the link no longer gives the role.
        const isGiven = isLeft && roleLink.since > (roleLostAt.get(user) ?? 0)
        // If the role was deleted, the link is an ordinary invitation.
        const isOfUse =
          !isLeft || isGiven || !walkers.members.has(user) || roleLink.role.holders.has(user)
        // The link is of no use to a member who lacks the role and can't get it through the link:
        // joining would change nothing, so a refusal is expected. Strangers can still use it to
        // join, without the role.
        const expected = !walkers.banned.has(user) && isOfUse
        if (!(await state.attempt(user, 'join', expected, 'members-joinCommunity', data))) return
        walkers.join(user)
        // `isGiven` is false for a deleted role, so its old object gains no holders.
        if (isGiven) roleLink.role.holders.add(user)
      },
      description: `${user} opens the newest invitation link with a role`,
    }),
    weight: 6,
  },
  {
    kind: 'adds a waiver',
    createStep: by => ({
      run: state => {
        const {walkers} = state
        // Infinity stands for no waiver, so that comparisons with a time work without a special
        // case. A run adds one waiver at most.
        if (walkers.waiverSince < Infinity) return
        const path = `eSignDocuments/byCommunity/${walkers.id}/waiver`
        const changes = {
          [`${path}/body`]: 'Mind the step',
          [`${path}/documentId`]: 'waiver',
          [`${path}/timestampCreated`]: {'.sv': 'timestamp'},
          [`${path}/title`]: 'Waiver',
          [`${path}/version`]: 1,
        }
        if (state.attemptWrite(by, 'add a waiver', walkers.isLeader(by), changes)) {
          // The database sets its own timestamp on the server, while the model uses the simulated
          // clock.
          walkers.waiverSince = clock.time
        }
      },
      description: `${by} adds a waiver to the Walkers`,
    }),
    weight: 1,
  },
  {
    kind: 'signs',
    createStep: (_, user) => ({
      run: async state => {
        const {walkers} = state
        const data = {communityId: walkers.id, documentId: 'waiver'}
        // Also tried when there is no waiver or the user isn't a member. The outcome isn't
        // predicted, but a success is recorded.
        const isDone = await state.attempt(user, 'sign', undefined, 'waivers-saveESignature', data)
        if (isDone) walkers.signers.add(user)
      },
      description: `${user} signs the Walkers’ waiver`,
    }),
    weight: 2,
  },
  {
    kind: 'changes the privacy setting',
    createStep: (by, _, pick) => {
      const isPrivate = pick([true, false])
      return {
        run: state => {
          const {walkers} = state
          // Written directly to the database, with the prediction that only leaders may do so.
          const changes = {[`communities/${walkers.id}/settings/isPrivate`]: isPrivate}
          if (state.attemptWrite(by, 'change the privacy setting', walkers.isLeader(by), changes)) {
            walkers.isPrivate = isPrivate
          }
        },
        description: `${by} makes the Walkers ${isPrivate ? 'private' : 'public'}`,
      }
    },
    weight: 1,
  },
]

/**
 * The order and the weights influence what a seed picks, so after changing them a known seed can
 * produce other steps.
 */
export const groupActions = [...membershipActions, ...leaderActions]
