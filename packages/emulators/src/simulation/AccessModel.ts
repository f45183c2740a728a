import type {EventRecord} from '../events/eventRecords.ts'
import {clock} from './findViolations.ts'
import {SimulatedWorld} from './SimulatedWorld.ts'

/** Hana and Ivo lead both groups, Ann and Ben are members, and Cem and Dia are in no group at first. */
export const userNames = ['Hana', 'Ivo', 'Ann', 'Ben', 'Cem', 'Dia']
/** The name of the last deleted account. */
export const deletedUser = 'a deleted account'

const startTime = Date.UTC(2030, 0, 7, 9)
export const eventStart = startTime + 20 * 86_400_000

/** Whether an action is expected to succeed; undefined if both results are fine. */
export type Expected = boolean | undefined
export const anyOf = (...values: Expected[]): Expected =>
  values.includes(true) || (values.includes(undefined) ? undefined : false)
export const allOf = (...values: Expected[]): Expected =>
  !values.includes(false) && (values.includes(undefined) ? undefined : true)

export class Group {
  readonly joinRequests = new Set<string>()
  readonly banned = new Set<string>()
  id = ''
  /** the inviting user by invited user */
  readonly invited = new Map<string, string>()
  isPrivate = true
  /** After everybody has left, only the last leader can join again. */
  lastLeader?: string
  /** the private topics of the last leader, with the times when they joined them */
  readonly lastLeaderTopics = new Map<Chat, number>()
  readonly leaders = new Set<string>()
  /** with the times when they joined */
  readonly members = new Map<string, number>()
  readonly name: string
  readonly reps = new Set<string>()
  readonly signers = new Set<string>()
  waiverSince = Infinity

  constructor(name: string) {
    this.name = name
  }

  isInactive = () => this.members.size === 0

  readonly isLeader = (user: string) => this.leaders.has(user)

  /** Members who joined after the waiver was added have no access until they sign it. */
  readonly hasAccess = (user: string) => {
    const since = this.members.get(user)
    const isAdmitted = since !== undefined && (this.signers.has(user) || since <= this.waiverSince)
    return this.isLeader(user) || isAdmitted
  }

  readonly isLeaderOrRep = (user: string) =>
    this.isLeader(user) || (this.reps.has(user) && this.hasAccess(user))

  join(user: string) {
    // Joining an inactive group makes the user its leader.
    if (this.isInactive()) {
      this.leaders.add(user)
      for (const [{addedUsers, participants}, since] of this.lastLeaderTopics) {
        addedUsers.add(user)
        participants.set(user, since)
      }
    }
    if (!this.members.has(user)) this.members.set(user, clock.time)
    for (const list of [this.joinRequests, this.invited]) list.delete(user)
  }
}

/** A role of the group “Walkers”. */
export type Role = {hasPermissions: boolean; holders: Set<string>; id: string; name: string}

export type Chat = {
  event?: Event
  founder?: string
  group?: Group
  id: string
  /** The founder was banned or blocked before anybody answered, so the chat can have been closed. */
  mayBeClosed?: boolean
  kind: string
  /** the users who were added individually, not by a role */
  addedUsers: Set<string>
  /** all participants, with the times when they joined */
  participants: Map<string, number>
  role?: Role
  writers: Set<string>
}

/** Individually invited users keep their RSVP when they lose the event's role; others don't. */
type Rsvp = {going: string; invitedBy?: string; isInvited: boolean}

export type Event = {
  answers: Map<string, Rsvp>
  group?: Group
  hosts: Set<string>
  id: string
  isDraft?: boolean
  isOpen?: boolean
  name: string
  /** whether the group “Singers” co-hosts the event */
  collaboration?: 'accepted' | 'invited'
  role?: Role
}

/**
 * A model of who should have access to what, written from the users' expectations, independently of the
 * back end's code. Access ends when the reason for it ends.
 */
export class AccessModel extends SimulatedWorld {
  /** "Ann Ben" means that Ann has blocked Ben. */
  readonly blocks = new Set<string>()
  readonly chats: Chat[] = []
  readonly events: Event[] = []
  /** leaders who lost access to a role's event with their leadership, for the details of violations */
  readonly formerLeaders = new Set<string>()
  /** The current user ids; users who delete their account get a new one. */
  readonly ids = new Map(userNames.map(name => [name, `${name}-in-their-first-life-Id`]))
  roleLink?: {by: string; id: string; role: Role; since: number}
  /** when a leader last removed a user from the role “helpers” or from the group */
  readonly roleLostAt = new Map<string, number>()
  /** pairs of users who have written to each other */
  readonly contacts = new Set(['Ann Ben'])
  readonly roles: Role[] = []
  readonly singers = new Group('Singers')
  readonly walkers = new Group('Walkers')
  readonly groups = [this.walkers, this.singers]

  constructor() {
    super(startTime)
  }

  /** All ids end in "Id" to test a special case: some field names are validated by that ending. */
  getUserId = (name: string) => this.ids.get(name) ?? ''
  isBlocked = (one: string, other = '') =>
    this.blocks.has(`${one} ${other}`) || this.blocks.has(`${other} ${one}`)
  findRole = (name: string) => find(this.roles, role => role.name === name)
  findEvent = (name: string) => find(this.events, event => event.name === name)
  findChat = (kind: string) => find(this.chats, chat => chat.kind === kind)

  /** Whether the user can change the group's events, pages and benefits. */
  canWrite(group: Group | undefined, user: string) {
    if (!group) return false
    const hasEditorRole = this.roles.some(role => role.hasPermissions && role.holders.has(user))
    return (
      group.isLeader(user) || (group === this.walkers && group.hasAccess(user) && hasEditorRole)
    )
  }

  /** A host who leaves the group and comes back is still the host of past events. */
  isHost = ({group, hosts}: Event, user: string) =>
    hosts.has(user) && (!group || group.members.has(user))
  canEdit = (event: Event, user: string) =>
    this.isHost(event, user) || this.canWrite(event.group, user)

  isExcluded({group, hosts, collaboration}: Event, user: string) {
    if (!group) return [...hosts].some(host => this.blocks.has(`${host} ${user}`))
    const isBannedPartner = collaboration === 'accepted' && this.singers.banned.has(user)
    return group.banned.has(user) || (isBannedPartner && !group.members.has(user))
  }

  /** Whether the event is in the user's lists, with its guests and its chat. */
  canSee(event: Event, user: string): Expected {
    const expected = this.canSeeByReason(event, user)
    const hasHost = [...event.hosts].some(host => this.isHost(event, host))
    if (hasHost && !this.hostsNextDate(event, user)) return expected
    // Without a host, access isn't guaranteed. The last host and the host of the next date can have access.
    const canHaveAccess =
      (event.hosts.has(user) && !this.isExcluded(event, user)) || this.hostsNextDate(event, user)
    return expected || canHaveAccess ? undefined : expected
  }

  private hostsNextDate({group, id}: Event, user: string) {
    const name = this.read(`events/v2/${id}/name`)
    const dates = Object.entries(this.read<Record<string, EventRecord>>('events/v2') ?? {}).filter(
      ([dateId, date]) => dateId !== id && date.name === name,
    )
    return (
      !!group?.members.has(user) &&
      dates.some(([, date]) => date.hostUserIds?.[this.getUserId(user)])
    )
  }

  private canSeeByReason(event: Event, user: string): Expected {
    const {answers, group, id, isDraft, isOpen, collaboration, role} = event
    if (isDraft || this.isHost(event, user)) return this.canEdit(event, user)
    const isPartner = collaboration !== undefined && this.singers.members.has(user)
    if (this.isExcluded(event, user)) return isPartner ? undefined : false
    if (group?.hasAccess(user) && (!role || role.holders.has(user))) {
      // Undefined for leaders who haven't signed the waiver.
      return group.isLeader(user) && group.waiverSince < Infinity ? undefined : true
    }
    const going = answers.get(user)?.going ?? 'no'
    if (going === 'unclear') return undefined
    // After the event, guests can keep access to its photos and chat.
    const isOver = clock.time > eventStart
    const isInterested = going === 'maybe' && (isOpen || role || !group)
    if (going === 'yes' || going === 'invited' || isInterested) return isOver ? undefined : true
    const answer = this.read<string>(`eventAttendance/v2/${id}/${this.getUserId(user)}/going`)
    // Editors can see events for roles, and members of an invited group can see the event.
    const canHaveAccess =
      isPartner || this.canEdit(event, user) || (user === deletedUser && (!role || isOver))
    return (isOver && (answer === 'yes' || answer === 'maybe')) || canHaveAccess ? undefined : false
  }

  /** Everybody with the link can open an event, except for drafts and events for a role. */
  canOpen = (event: Event, user: string): Expected =>
    (!event.isDraft && !event.role) || anyOf(this.canEdit(event, user), this.canSee(event, user))

  canRead(chat: Chat, user: string, time = clock.time): Expected {
    const {event, group, mayBeClosed, kind, participants} = chat
    if (event) return this.canSee(event, user)
    if (isOfWholeGroup(kind)) return group?.hasAccess(user)
    const since = participants.get(user)
    const isParticipant = since !== undefined && (kind === 'direct chat' || since <= time)
    return allOf(isParticipant && (!group || group.hasAccess(user)), mayBeClosed ? undefined : true)
  }

  /** After a ban or block, the user's unanswered invitations and chats can be closed. */
  closeUnanswered(founder: string, group?: Group) {
    for (const {answers} of this.events) {
      for (const answer of answers.values()) {
        const isOpen = answer.going === 'invited' && answer.invitedBy === founder
        if (isOpen) answer.going = 'unclear'
      }
    }
    for (const chat of this.chats) {
      const isFounder = chat.founder === founder || chat.kind === 'direct chat'
      const hasAnswer = [...chat.writers].some(user => user !== founder)
      if (isFounder && !hasAnswer && (!group || !chat.group || chat.group === group)) {
        chat.mayBeClosed = true
      }
    }
  }

  leave(group: Group, user: string) {
    if (!group.members.delete(user)) return
    for (const list of [group.leaders, group.reps]) list.delete(user)
    if (group.isInactive()) {
      group.lastLeader = user
      group.lastLeaderTopics.clear()
      for (const chat of this.chats) {
        const since = chat.group === group ? chat.participants.get(user) : undefined
        if (since !== undefined) group.lastLeaderTopics.set(chat, since)
      }
      for (const list of [group.joinRequests, group.invited]) list.clear()
    }
    // The back end chooses a new leader when the last one leaves.
    if (group.leaders.size === 0) {
      for (const name of group.members.keys()) {
        const path = `communityMembers/${group.id}/${this.getUserId(name)}/isLead`
        if (this.read(path)) group.leaders.add(name)
      }
    }
    if (group === this.walkers) for (const {holders} of this.roles) holders.delete(user)
    for (const chat of this.chats) if (chat.group === group) chat.addedUsers.delete(user)
    for (const event of this.events) if (event.group === group) this.handOverEvent(event, user)
  }

  private handOverEvent({answers, group, hosts, id, isDraft, role}: Event, user: string) {
    if (role) answers.delete(user)
    if (!isDraft && clock.time > eventStart) return
    // If nobody can take the event over, it is canceled and keeps its host.
    if (hosts.size === 1 && hosts.has(user) && group?.leaders.size === 0) return
    // A former host stays in the guest list, with either status.
    if (hosts.delete(user) && !role && !isDraft)
      answers.set(user, {going: 'unclear', isInvited: true})
    if (hosts.size > 0) return
    const newHosts = this.read<EventRecord>(`events/v2/${id}`)?.hostUserIds ?? {}
    for (const name of group?.leaders ?? []) if (newHosts[this.getUserId(name)]) hosts.add(name)
  }

  /** Applies the consequences of changed leaders, roles and bans. */
  updateDerivedState() {
    // An invitation link with a role is valid as long as its creator is a leader.
    if (this.roleLink && !this.walkers.isLeader(this.roleLink.by)) this.roleLink = undefined
    for (const {founder, group, addedUsers, participants, role} of this.chats) {
      // A role doesn't add users to chats of somebody they have blocked.
      const holders = [...(role?.holders ?? [])].filter(
        user => participants.has(user) || !this.isBlocked(user, founder),
      )
      const present = new Set([...addedUsers, ...holders])
      for (const user of participants.keys())
        if (group && !present.has(user)) participants.delete(user)
      for (const user of present) if (!participants.has(user)) participants.set(user, clock.time)
    }
    for (const event of this.events) {
      const {answers, role} = event
      for (const [user, answer] of answers) {
        // Access by the role replaces an individual invitation, unless that is still unanswered.
        const isAnswered = !['invited', 'unclear'].includes(answer.going)
        if (role?.holders.has(user) && isAnswered) answer.isInvited = false
        const hasReason = !role || answer.isInvited || role.holders.has(user)
        if (!hasReason && this.canEdit(event, user)) this.formerLeaders.add(user)
        // Excluded users lose their RSVP for good, but not for past events.
        const isLost = clock.time <= eventStart && this.isExcluded(event, user)
        if (!hasReason || isLost) answers.delete(user)
      }
    }
  }
}

const isOfWholeGroup = (kind: string) => ['announcements', 'benefit’s chat', 'topic'].includes(kind)

function find<Item>(items: readonly Item[], isIt: (item: Item) => boolean) {
  const found = items.find(isIt)
  if (!found) throw new Error('The model doesn’t contain this item')
  return found
}
