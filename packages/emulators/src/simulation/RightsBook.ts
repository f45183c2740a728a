import type {EventRecord} from '../events/eventRecords.ts'
import {clock} from './histories.ts'
import {SimulatedWorld} from './SimulatedWorld.ts'

/** Hana founds both groups, Ivo leads with her; Ann and Ben are members, Cem and Dia strangers. */
export const names = ['Hana', 'Ivo', 'Ann', 'Ben', 'Cem', 'Dia']
/** The account that somebody has deleted last. */
export const ghost = 'a deleted account'

/** Both groups are founded on this day, and the events are later. */
const firstDay = Date.UTC(2030, 0, 7, 9)
export const eventStart = firstDay + 20 * 86_400_000

/** Nothing where either is right: no rule tells, or the book doesn't know. */
export type May = boolean | undefined
export const any = (...all: May[]): May =>
  all.includes(true) || (all.includes(undefined) ? undefined : false)
export const all = (...each: May[]): May =>
  !each.includes(false) && (each.includes(undefined) ? undefined : true)

export class Group {
  readonly asked = new Set<string>()
  readonly banned = new Set<string>()
  id = ''
  /** by whom */
  readonly invited = new Map<string, string>()
  isPrivate = true
  /** Once everybody has left, the group waits for them alone. */
  lastLeader?: string
  /** the private topics that they were in, since when */
  readonly lastLeaderTopics = new Map<Chat, number>()
  readonly leaders = new Set<string>()
  /** since when */
  readonly members = new Map<string, number>()
  readonly name: string
  readonly reps = new Set<string>()
  readonly signed = new Set<string>()
  waiverSince = Infinity

  constructor(name: string) {
    this.name = name
  }

  isResting = () => this.members.size === 0

  readonly leads = (who: string) => this.leaders.has(who)

  /** Newcomers sign first. */
  readonly admits = (who: string) => {
    const since = this.members.get(who)
    const isAdmitted = since !== undefined && (this.signed.has(who) || since <= this.waiverSince)
    return this.leads(who) || isAdmitted
  }

  readonly greets = (who: string) => this.leads(who) || (this.reps.has(who) && this.admits(who))

  join(who: string) {
    // Its founder, or whoever led it last.
    if (this.isResting()) {
      this.leaders.add(who)
      for (const [{named, people}, since] of this.lastLeaderTopics) {
        named.add(who)
        people.set(who, since)
      }
    }
    if (!this.members.has(who)) this.members.set(who, clock.time)
    for (const list of [this.asked, this.invited]) list.delete(who)
  }
}

/** The roles are the Walkers'. */
export type Role = {hasRights: boolean; holders: Set<string>; id: string; name: string}

export type Chat = {
  event?: Event
  founder?: string
  group?: Group
  id: string
  /** Its founder was banned or blocked before anybody answered: some or all have left it. */
  isDeserted?: boolean
  kind: string
  /** who was brought in by name, and everybody in it, since when */
  named: Set<string>
  people: Map<string, number>
  role?: Role
  speakers: Set<string>
}

/** An answer holds as long as the event is for somebody, or for good when they were asked by name. */
type Answer = {going: string; invitedBy?: string; isAsked: boolean}

export type Event = {
  answers: Map<string, Answer>
  group?: Group
  hosts: Set<string>
  id: string
  isDraft?: boolean
  isOpen?: boolean
  name: string
  /** whether the Singers hold it too */
  partner?: 'accepted' | 'invited'
  role?: Role
}

/**
 * Who belongs where, and by which reason: written from what people expect, not from the code. A right
 * ends with its reason.
 */
export class RightsBook extends SimulatedWorld {
  /** "Ann Ben": Ann has blocked Ben. */
  readonly blocks = new Set<string>()
  readonly chats: Chat[] = []
  readonly events: Event[] = []
  /** who had a place at an event for others, because they led */
  readonly formerLeaders = new Set<string>()
  /** everybody's account: a new one after they have deleted the first */
  readonly ids = new Map(names.map(name => [name, `${name}-in-their-first-life-Id`]))
  link?: {by: string; id: string; role: Role; since: number}
  /** since when a leader has last taken the role “helpers” from somebody, or the membership */
  readonly lostAt = new Map<string, number>()
  /** who has written to each other */
  readonly met = new Set(['Ann Ben'])
  readonly roles: Role[] = []
  readonly singers = new Group('Singers')
  readonly walkers = new Group('Walkers')
  readonly groups = [this.walkers, this.singers]

  constructor() {
    super(firstDay)
  }

  /** Random ids may end like a field's name: these all do. */
  idOf = (name: string) => this.ids.get(name) ?? ''
  isCut = (one: string, other = '') =>
    this.blocks.has(`${one} ${other}`) || this.blocks.has(`${other} ${one}`)
  role = (name: string) => find(this.roles, role => role.name === name)
  event = (name: string) => find(this.events, event => event.name === name)
  chat = (kind: string) => find(this.chats, chat => chat.kind === kind)

  /** Changes the group's events, pages and benefits. */
  writes(group: Group | undefined, who: string) {
    if (!group) return false
    const isKeeper = this.roles.some(role => role.hasRights && role.holders.has(who))
    return group.leads(who) || (group === this.walkers && group.admits(who) && isKeeper)
  }

  /** Whoever comes back to a group is again the host of what was over when they left. */
  hosts = ({group, hosts}: Event, who: string) =>
    hosts.has(who) && (!group || group.members.has(who))
  edits = (event: Event, who: string) => this.hosts(event, who) || this.writes(event.group, who)

  isShutOut({group, hosts, partner}: Event, who: string) {
    if (!group) return [...hosts].some(host => this.blocks.has(`${host} ${who}`))
    const isBannedPartner = partner === 'accepted' && this.singers.banned.has(who)
    return group.banned.has(who) || (isBannedPartner && !group.members.has(who))
  }

  /** Who finds an event in their lists, sees who comes and belongs to its chat. */
  isFor(event: Event, who: string): May {
    const may = this.isForWithHost(event, who)
    const hasHost = [...event.hosts].some(host => this.hosts(event, host))
    if (hasHost && !this.hostsNextDate(event, who)) return may
    // Nobody is promised anything at an event whose host is gone; who has no reason still has none, but
    // for the host who left last, and for who took over its next date.
    const isTheirs =
      (event.hosts.has(who) && !this.isShutOut(event, who)) || this.hostsNextDate(event, who)
    return may || isTheirs ? undefined : may
  }

  private hostsNextDate({group, id}: Event, who: string) {
    const name = this.read(`events/v2/${id}/name`)
    const dates = Object.entries(this.read<Record<string, EventRecord>>('events/v2') ?? {}).filter(
      ([dateId, date]) => dateId !== id && date.name === name,
    )
    return !!group?.members.has(who) && dates.some(([, date]) => date.hostUserIds?.[this.idOf(who)])
  }

  private isForWithHost(event: Event, who: string): May {
    const {answers, group, id, isDraft, isOpen, partner, role} = event
    if (isDraft || this.hosts(event, who)) return this.edits(event, who)
    const isPartner = partner !== undefined && this.singers.members.has(who)
    if (this.isShutOut(event, who)) return isPartner ? undefined : false
    if (group?.admits(who) && (!role || role.holders.has(who))) {
      // Leaders who have not signed yet: no rule tells.
      return group.leads(who) && group.waiverSince < Infinity ? undefined : true
    }
    const going = answers.get(who)?.going ?? 'no'
    if (going === 'unclear') return undefined
    // Whoever was there keeps the pictures, and what was said until then.
    const isOver = clock.time > eventStart
    const takesInterest = going === 'maybe' && (isOpen || role || !group)
    if (going === 'yes' || going === 'invited' || takesInterest) return isOver ? undefined : true
    const answer = this.read<string>(`eventAttendance/v2/${id}/${this.idOf(who)}/going`)
    // Leaders may look at what is for roles, and a group that is asked at what it is asked to.
    const mayLook = isPartner || this.edits(event, who) || (who === ghost && (!role || isOver))
    return (isOver && (answer === 'yes' || answer === 'maybe')) || mayLook ? undefined : false
  }

  /** Events are passed on as links, but for those of some roles. */
  opens = (event: Event, who: string): May =>
    (!event.isDraft && !event.role) || any(this.edits(event, who), this.isFor(event, who))

  reads(chat: Chat, who: string, time = clock.time): May {
    const {event, group, isDeserted, kind, people} = chat
    if (event) return this.isFor(event, who)
    if (isOfWholeGroup(kind)) return group?.admits(who)
    const since = people.get(who)
    const isThere = since !== undefined && (kind === 'direct chat' || since <= time)
    return all(isThere && (!group || group.admits(who)), isDeserted ? undefined : true)
  }

  /** What somebody has begun with others may end, once they are banned or blocked. */
  desert(founder: string, group?: Group) {
    for (const {answers} of this.events) {
      for (const answer of answers.values()) {
        const isOpen = answer.going === 'invited' && answer.invitedBy === founder
        if (isOpen) answer.going = 'unclear'
      }
    }
    for (const chat of this.chats) {
      const isBegun = chat.founder === founder || chat.kind === 'direct chat'
      const hasAnswer = [...chat.speakers].some(who => who !== founder)
      if (isBegun && !hasAnswer && (!group || !chat.group || chat.group === group)) {
        chat.isDeserted = true
      }
    }
  }

  leave(group: Group, who: string) {
    if (!group.members.delete(who)) return
    for (const list of [group.leaders, group.reps]) list.delete(who)
    if (group.isResting()) {
      group.lastLeader = who
      group.lastLeaderTopics.clear()
      for (const chat of this.chats) {
        const since = chat.group === group ? chat.people.get(who) : undefined
        if (since !== undefined) group.lastLeaderTopics.set(chat, since)
      }
      for (const list of [group.asked, group.invited]) list.clear()
    }
    // Somebody has to lead.
    if (group.leaders.size === 0) {
      for (const name of group.members.keys()) {
        const heir = `communityMembers/${group.id}/${this.idOf(name)}/isLead`
        if (this.read(heir)) group.leaders.add(name)
      }
    }
    if (group === this.walkers) for (const {holders} of this.roles) holders.delete(who)
    for (const chat of this.chats) if (chat.group === group) chat.named.delete(who)
    for (const event of this.events) if (event.group === group) this.handOver(event, who)
  }

  private handOver({answers, group, hosts, id, isDraft, role}: Event, who: string) {
    if (role) answers.delete(who)
    if (!isDraft && clock.time > eventStart) return
    // Where nobody is left to take it over it is canceled, and stays theirs.
    if (hosts.size === 1 && hosts.has(who) && group?.leaders.size === 0) return
    // A former host hands the event over, and stays on the list in one way or another.
    if (hosts.delete(who) && !role && !isDraft) answers.set(who, {going: 'unclear', isAsked: true})
    if (hosts.size > 0) return
    const heirs = this.read<EventRecord>(`events/v2/${id}`)?.hostUserIds ?? {}
    for (const name of group?.leaders ?? []) if (heirs[this.idOf(name)]) hosts.add(name)
  }

  /** What follows by itself from the other facts. */
  settle() {
    // A link gives a role as long as whoever made it leads.
    if (this.link && !this.walkers.leads(this.link.by)) this.link = undefined
    for (const {founder, group, named, people, role} of this.chats) {
      // Nobody is brought to whom they have blocked.
      const holders = [...(role?.holders ?? [])].filter(
        who => people.has(who) || !this.isCut(who, founder),
      )
      const present = new Set([...named, ...holders])
      for (const who of people.keys()) if (group && !present.has(who)) people.delete(who)
      for (const who of present) if (!people.has(who)) people.set(who, clock.time)
    }
    for (const event of this.events) {
      const {answers, role} = event
      for (const [who, answer] of answers) {
        // Whoever has the role comes by it from now on.
        if (role?.holders.has(who) && answer.going !== 'invited') answer.isAsked = false
        const hasReason = !role || answer.isAsked || role.holders.has(who)
        if (!hasReason && this.edits(event, who)) this.formerLeaders.add(who)
        // A place ends with the welcome, and doesn’t come back with it. What is over stays.
        const isLost = clock.time <= eventStart && this.isShutOut(event, who)
        if (!hasReason || isLost) answers.delete(who)
      }
    }
  }
}

export const isOfWholeGroup = (kind: string) =>
  ['announcements', 'benefit’s chat', 'topic'].includes(kind)

function find<Item>(items: readonly Item[], isIt: (item: Item) => boolean) {
  const found = items.find(isIt)
  if (!found) throw new Error('The book knows nothing of it')
  return found
}
