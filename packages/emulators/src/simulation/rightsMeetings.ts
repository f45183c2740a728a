import {clock} from './histories.ts'
import type {Action} from './rightsActions.ts'
import {all, names} from './RightsBook.ts'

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

/** Each group has its own. */
const isOfEachGroup = (kind: string) => kind === 'announcements' || kind === 'topic'

const ofChats: Action[] = [
  {
    kind: 'begins a chat',
    make: (by, who) => ({
      run: async scene => {
        const pair = [by, who].toSorted().join(' ')
        const isNear = scene.groups.some(group => group.admits(by) && group.members.has(who))
        const isGreeted = scene.groups.some(group => group.greets(by) || group.greets(who))
        const mayHaveMet = scene.met.has(pair) || isGreeted
        const reaches = isNear || (mayHaveMet ? undefined : false)
        const may = all(by !== who && !scene.isCut(by, who), reaches)
        const data = {userIds: [scene.idOf(who)]}
        const isDone = await scene.tries(by, 'write to others', may, 'chat-createNewChat', data)
        if (isDone) scene.met.add(pair)
      },
      words: `${by} begins a chat with ${who}`,
    }),
    often: 2,
  },
  {
    kind: 'writes',
    make: (_, who, pick) => {
      const kind = pick(chatKinds)
      const at = pick([0, 0, 1])
      const isOfSingers = at === 1 && isOfEachGroup(kind)
      return {
        run: async scene => {
          const ofKind = scene.chats.filter(each => each.kind === kind)
          const chat = ofKind[at] ?? scene.chat(kind)
          const {time} = clock
          const home = isOfEachGroup(kind) ? 'messages' : 'chatMessages'
          const content = scene.hide(
            `a message in the ${kind}`,
            home,
            reader => scene.reads(chat, reader, time),
            {author: who},
          )
          const isCut =
            kind === 'direct chat' && (scene.isCut('Ann', 'Ben') || !scene.met.has('Ann Ben'))
          const isOpen =
            kind === 'announcements' ? chat.group?.leads(who) === true : scene.reads(chat, who)
          // The chats of events and benefits are joined first.
          const isJoined = chat.event || kind === 'benefit’s chat' ? undefined : true
          const isDone = await scene.tries(
            who,
            `write into the ${kind}`,
            all(isOpen, !isCut, isJoined),
            'chat-sendNewMessage',
            {
              message: {
                content,
                mentions: Object.fromEntries(
                  names.map(name => [scene.idOf(name), {fullName: name}]),
                ),
                ownerId: scene.idOf(who),
              },
              messageId: `m${time}`,
              threadId: chat.id,
            },
          )
          if (!isDone) return
          chat.speakers.add(who)
          if (kind === 'direct chat') for (const name of ['Ann', 'Ben']) chat.named.add(name)
        },
        words: `${who} writes into the ${kind}${isOfSingers ? ' of the Singers' : ''}`,
      }
    },
    often: 14,
  },
  {
    kind: 'changes who is in a chat',
    make: (by, who, pick) => {
      const kind = pick(['private topic', 'group chat', 'direct chat'])
      const isAdded = pick([true, false])
      return {
        run: async scene => {
          const chat = scene.chat(kind)
          const may = scene.reads(chat, by) !== false || chat.group?.leads(by) ? undefined : false
          const list = isAdded ? 'addedUserIds' : 'removedUserIds'
          const data = {[list]: [scene.idOf(who)], threadId: chat.id}
          const isDone = await scene.tries(by, `change the ${kind}`, may, 'chat-updateChat', data)
          if (!isDone || (isAdded && by !== who && scene.isCut(by, who))) return
          if (isAdded) chat.named.add(who)
          else for (const people of [chat.named, chat.people]) people.delete(who)
        },
        words: `${by} ${isAdded ? 'brings' : 'takes'} ${who} ${isAdded ? 'into' : 'out of'} the ${kind}`,
      }
    },
    often: 4,
  },
  {
    kind: 'blocks',
    make: (by, who, pick) => {
      const isOn = pick([true, true, false])
      return {
        run: async scene => {
          const data = {type: 'userBlock', userId: scene.idOf(who)}
          if (by === who) return
          const {refused} = await scene.ask(by, isOn ? 'api-create' : 'api-remove', data)
          if (refused) return
          if (!isOn) {
            scene.blocks.delete(`${by} ${who}`)
            return
          }
          scene.blocks.add(`${by} ${who}`)
          scene.desert(who)
          const {named, people} = scene.chat('direct chat')
          const isTheirs = [by, who].toSorted().join(' ') === 'Ann Ben' && scene.met.has('Ann Ben')
          if (isTheirs) for (const list of [named, people]) list.delete(by)
        },
        words: `${by} ${isOn ? 'blocks' : 'no longer blocks'} ${who}`,
      }
    },
    often: 3,
  },
]

const ofEvents: Action[] = [
  {
    kind: 'answers',
    make: (_, who, pick) => {
      const name = pick(guestEvents)
      const going = pick(['yes', 'yes', 'maybe', 'no', ''])
      return {
        run: async scene => {
          const event = scene.event(name)
          const {answers, group, id, role} = event
          const isOpen = scene.opens(event, who) !== false && !scene.isShutOut(event, who)
          const may = going === '' || going === 'no' || isOpen ? undefined : false
          const data = {eventId: id, rsvpStatus: going, userId: scene.idOf(who)}
          const call = 'events-updateOneRsvp'
          if (!(await scene.tries(who, `answer ${name}`, may, call, data))) return
          // Whoever comes from outside joins the group on the way.
          const isMember = scene.read(`communityMembers/${group?.id}/${scene.idOf(who)}`) !== null
          if (group && !group.banned.has(who) && isMember) group.join(who)
          const isHost = event.hosts.has(who)
          const isAsked = !role || isHost || answers.get(who)?.isAsked === true
          // A host's answer counts once they host no longer.
          if (going || isHost) answers.set(who, {going, isAsked})
          else answers.delete(who)
        },
        words: `${who} answers ${name}: “${going}”`,
      }
    },
    often: 8,
  },
  {
    kind: 'invites to an event',
    make: (by, who, pick) => {
      const name = pick(guestEvents)
      return {
        run: async scene => {
          const event = scene.event(name)
          const userId = scene.idOf(who)
          const data = {eventId: event.id, type: 'eventInvites', userIds: [userId]}
          await scene.ask(by, 'api-create', data)
          const going = scene.read(`eventAttendance/v2/${event.id}/${userId}/going`)
          if (event.answers.has(who) || going !== 'invited') return
          const isWelcome = !scene.isShutOut(event, who) && !scene.isCut(by, who)
          scene.judge(`invite to ${name}`, true, all(scene.opens(event, by), isWelcome))
          event.answers.set(who, {going: 'invited', invitedBy: by, isAsked: true})
        },
        words: `${by} invites ${who} to ${name}`,
      }
    },
    often: 3,
  },
  {
    kind: 'chooses hosts',
    make: (by, who, pick) => {
      const name = pick(guestEvents.slice(0, 3))
      return {
        run: async scene => {
          const event = scene.event(name)
          const hosts = new Set(['Hana', who])
          const hostUserIds = Object.fromEntries([...hosts].map(host => [scene.idOf(host), true]))
          const data = {eventId: event.id, type: 'event', updates: {hostUserIds}}
          const may = scene.edits(event, by) ? undefined : false
          if (!(await scene.tries(by, 'choose hosts', may, 'api-update', data))) return
          // Whoever no longer hosts stays as a guest, unless they have said otherwise.
          for (const host of event.hosts) {
            const {going = 'yes'} = event.answers.get(host) ?? {}
            if (!hosts.has(host)) event.answers.set(host, {going, isAsked: true})
          }
          for (const host of hosts) if (!event.hosts.has(host)) event.answers.delete(host)
          event.hosts = hosts
        },
        words: `${by} makes Hana and ${who} the hosts of ${name}`,
      }
    },
    often: 3,
  },
  {
    kind: 'chooses partners',
    make: (by, _, pick) => {
      const isOn = pick([true, true, false])
      return {
        run: async scene => {
          const {singers} = scene
          const event = scene.event('the members’ event')
          const eventId = event.id
          const collaborators = isOn ? {[singers.id]: {}} : null
          const data = {eventId, type: 'event', updates: {collaborators}}
          const may = scene.edits(event, by) ? undefined : false
          if (!(await scene.tries(by, 'choose partners', may, 'api-update', data))) return
          event.partner = isOn ? (event.partner ?? 'invited') : undefined
          if (!isOn) return
          const isAccepted = await scene.tries(
            by,
            'accept for the Singers',
            singers.leads(by) ? undefined : false,
            'events-collabAcceptInvite',
            {communityId: singers.id, eventId},
          )
          if (isAccepted) event.partner = 'accepted'
        },
        words: `${by} lets the Singers ${isOn ? 'hold' : 'no longer hold'} the members’ event too`,
      }
    },
    often: 2,
  },
]

export const meetingActions = [...ofChats, ...ofEvents]
