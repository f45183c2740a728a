import {clock} from './findViolations.ts'
import type {Action} from './groupActions.ts'
import {allOf, userNames} from './AccessModel.ts'

const guestEvents = [
  'the open event',
  'the members’ event',
  'the helpers’ event',
  'the helpers’ event',
  'Ann’s own event',
]

const chatKinds = [
  'announcements',
  'benefit’s chat',
  'direct chat',
  'group chat',
  'helpers’ chat',
  'private topic',
  'topic',
  ...guestEvents.map(name => `chat of ${name}`),
]

/** Both groups have chats of these kinds. */
const existsInBothGroups = (kind: string) => kind === 'announcements' || kind === 'topic'

const ofChats: Action[] = [
  {
    kind: 'begins a chat',
    createStep: (by, user) => ({
      run: async state => {
        const pair = [by, user].toSorted().join(' ')
        const sharesGroup = state.groups.some(
          group => group.hasAccess(by) && group.members.has(user),
        )
        const isWithLeaderOrRep = state.groups.some(
          group => group.isLeaderOrRep(by) || group.isLeaderOrRep(user),
        )
        const canKnowEachOther = state.contacts.has(pair) || isWithLeaderOrRep
        const canContact = sharesGroup || (canKnowEachOther ? undefined : false)
        const expected = allOf(by !== user && !state.isBlocked(by, user), canContact)
        const data = {userIds: [state.getUserId(user)]}
        const isDone = await state.attempt(
          by,
          'write to others',
          expected,
          'chat-createNewChat',
          data,
        )
        if (isDone) state.contacts.add(pair)
      },
      description: `${by} begins a chat with ${user}`,
    }),
    weight: 2,
  },
  {
    kind: 'writes',
    createStep: (_, user, pick) => {
      const kind = pick(chatKinds)
      const index = pick([0, 0, 1])
      const isOfSingers = index === 1 && existsInBothGroups(kind)
      return {
        run: async state => {
          const ofKind = state.chats.filter(each => each.kind === kind)
          const chat = ofKind[index] ?? state.findChat(kind)
          const {time} = clock
          const homeArea = existsInBothGroups(kind) ? 'messages' : 'chatMessages'
          const content = state.createSecret(
            `a message in the ${kind}`,
            homeArea,
            reader => state.canRead(chat, reader, time),
            {author: user},
          )
          const isBlocked =
            kind === 'direct chat' &&
            (state.isBlocked('Ann', 'Ben') || !state.contacts.has('Ann Ben'))
          const isOpen =
            kind === 'announcements'
              ? chat.group?.isLeader(user) === true
              : state.canRead(chat, user)
          // Users have to join the chats of events and benefits before they can write.
          const isJoined = chat.event || kind === 'benefit’s chat' ? undefined : true
          const isDone = await state.attempt(
            user,
            `write in the ${kind}`,
            allOf(isOpen, !isBlocked, isJoined),
            'chat-sendNewMessage',
            {
              message: {
                content,
                mentions: Object.fromEntries(
                  userNames.map(name => [state.getUserId(name), {fullName: name}]),
                ),
                ownerId: state.getUserId(user),
              },
              messageId: `m${time}`,
              threadId: chat.id,
            },
          )
          if (!isDone) return
          chat.writers.add(user)
          if (kind === 'direct chat') for (const name of ['Ann', 'Ben']) chat.addedUsers.add(name)
        },
        description: `${user} writes in the ${kind}${isOfSingers ? ' of the Singers' : ''}`,
      }
    },
    weight: 14,
  },
  {
    kind: 'changes chat participants',
    createStep: (by, user, pick) => {
      const kind = pick(['private topic', 'group chat', 'direct chat'])
      const isAdded = pick([true, false])
      return {
        run: async state => {
          const chat = state.findChat(kind)
          const expected =
            state.canRead(chat, by) !== false || chat.group?.isLeader(by) ? undefined : false
          const list = isAdded ? 'addedUserIds' : 'removedUserIds'
          const data = {[list]: [state.getUserId(user)], threadId: chat.id}
          const isDone = await state.attempt(
            by,
            `change the ${kind}`,
            expected,
            'chat-updateChat',
            data,
          )
          if (!isDone || (isAdded && by !== user && state.isBlocked(by, user))) return
          if (isAdded) chat.addedUsers.add(user)
          else
            for (const participants of [chat.addedUsers, chat.participants])
              participants.delete(user)
        },
        description: `${by} ${isAdded ? 'adds' : 'removes'} ${user} ${isAdded ? 'to' : 'from'} the ${kind}`,
      }
    },
    weight: 4,
  },
  {
    kind: 'blocks',
    createStep: (by, user, pick) => {
      const isOn = pick([true, true, false])
      return {
        run: async state => {
          const data = {type: 'userBlock', userId: state.getUserId(user)}
          if (by === user) return
          const {error} = await state.callAs(by, isOn ? 'api-create' : 'api-remove', data)
          if (error) return
          const {addedUsers, participants} = state.findChat('direct chat')
          const isDirectChatOfBoth =
            [by, user].toSorted().join(' ') === 'Ann Ben' && state.contacts.has('Ann Ben')
          if (!isOn) {
            const wasBlocked = state.blocks.delete(`${by} ${user}`)
            if (wasBlocked && isDirectChatOfBoth) addedUsers.add(by)
            return
          }
          state.blocks.add(`${by} ${user}`)
          state.closeUnanswered(user)
          if (isDirectChatOfBoth) for (const list of [addedUsers, participants]) list.delete(by)
        },
        description: `${by} ${isOn ? 'blocks' : 'unblocks'} ${user}`,
      }
    },
    weight: 3,
  },
]

const ofEvents: Action[] = [
  {
    kind: 'sends an RSVP',
    createStep: (_, user, pick) => {
      const name = pick(guestEvents)
      const going = pick(['yes', 'yes', 'maybe', 'no', ''])
      return {
        run: async state => {
          const event = state.findEvent(name)
          const {answers, group, id, role} = event
          const isOpen = state.canOpen(event, user) !== false && !state.isExcluded(event, user)
          const expected = going === '' || going === 'no' || isOpen ? undefined : false
          const data = {eventId: id, rsvpStatus: going, userId: state.getUserId(user)}
          const call = 'events-updateOneRsvp'
          if (!(await state.attempt(user, `answer ${name}`, expected, call, data))) return
          // Users who aren't members join the group with their registration.
          const isMember =
            state.read(`communityMembers/${group?.id}/${state.getUserId(user)}`) !== null
          if (group && !group.banned.has(user) && isMember) group.join(user)
          const isHost = event.hosts.has(user)
          const isInvited = !role || isHost || answers.get(user)?.isInvited === true
          // A host's RSVP applies when they are no longer a host.
          if (going || isHost) answers.set(user, {going, isInvited})
          else answers.delete(user)
        },
        description: `${user} sends the RSVP “${going}” to ${name}`,
      }
    },
    weight: 8,
  },
  {
    kind: 'invites to an event',
    createStep: (by, user, pick) => {
      const name = pick(guestEvents)
      return {
        run: async state => {
          const event = state.findEvent(name)
          const userId = state.getUserId(user)
          const data = {eventId: event.id, type: 'eventInvites', userIds: [userId]}
          await state.callAs(by, 'api-create', data)
          const going = state.read(`eventAttendance/v2/${event.id}/${userId}/going`)
          if (event.answers.has(user) || going !== 'invited') return
          const isWelcome = !state.isExcluded(event, user) && !state.isBlocked(by, user)
          state.checkPermission(
            `invite to ${name}`,
            true,
            allOf(state.canOpen(event, by), isWelcome),
          )
          event.answers.set(user, {going: 'invited', invitedBy: by, isInvited: true})
        },
        description: `${by} invites ${user} to ${name}`,
      }
    },
    weight: 3,
  },
  {
    kind: 'chooses hosts',
    createStep: (by, user, pick) => {
      const name = pick(guestEvents.slice(0, 3))
      return {
        run: async state => {
          const event = state.findEvent(name)
          const hosts = new Set(['Hana', user])
          const hostUserIds = Object.fromEntries(
            [...hosts].map(host => [state.getUserId(host), true]),
          )
          const data = {eventId: event.id, type: 'event', updates: {hostUserIds}}
          const expected = state.canEdit(event, by) ? undefined : false
          if (!(await state.attempt(by, 'choose hosts', expected, 'api-update', data))) return
          // Former hosts become guests, unless they have sent another RSVP.
          for (const host of event.hosts) {
            const {going = 'yes'} = event.answers.get(host) ?? {}
            if (!hosts.has(host)) event.answers.set(host, {going, isInvited: true})
          }
          for (const host of hosts) if (!event.hosts.has(host)) event.answers.delete(host)
          event.hosts = hosts
        },
        description: `${by} makes Hana and ${user} the hosts of ${name}`,
      }
    },
    weight: 3,
  },
  {
    kind: 'changes the co-hosting group',
    createStep: (by, _, pick) => {
      const isOn = pick([true, true, false])
      return {
        run: async state => {
          const {singers} = state
          const event = state.findEvent('the members’ event')
          const eventId = event.id
          const collaborators = isOn ? {[singers.id]: {}} : null
          const data = {eventId, type: 'event', updates: {collaborators}}
          const expected = state.canEdit(event, by) ? undefined : false
          if (!(await state.attempt(by, 'change co-hosts', expected, 'api-update', data))) return
          event.collaboration = isOn ? (event.collaboration ?? 'invited') : undefined
          if (!isOn) return
          const isAccepted = await state.attempt(
            by,
            'accept co-hosting for the Singers',
            singers.isLeader(by) ? undefined : false,
            'events-collabAcceptInvite',
            {communityId: singers.id, eventId},
          )
          if (isAccepted) event.collaboration = 'accepted'
        },
        description: `${by} ${isOn ? 'invites the Singers to co-host' : 'removes the Singers as co-hosts of'} the members’ event`,
      }
    },
    weight: 2,
  },
]

export const chatAndEventActions = [...ofChats, ...ofEvents]
