/*
 * Sets up groups with roles, chats, events and a page, then runs actions there and holds each
 * outcome against what the inherited book expects. Calls to back-end functions go through tries
 * and direct database writes through puts; both end in judge. The open method has to run first,
 * because later steps use the ids that it stores on groups, roles, chats and events. Private texts
 * are swapped for unique words by hide, which notes in secrets who may read them, while pushes
 * pile up in sent.
 */
import {isAllowed} from '../accessRules.ts'
import {DAY, HOUR} from '../durations.ts'
import type {RoleRecord} from '../records/membership.ts'
import {runSchedule} from '../schedule.ts'
import {personOf} from '../testWorld.ts'
import {clock} from './histories.ts'
import {all, eventStart, names, RightsBook} from './RightsBook.ts'
import type {Chat, Event, Group, May} from './RightsBook.ts'

/**
 * Undefined means that either outcome is right; judge then has nothing to object to.
 */
type Reader = (who: string) => May

/** Who may read it where it stands, and who may be told of it elsewhere. */
export type Secret = {
  author?: string
  /**
   * The top-level collection that holds the word, such as documents or mediaAlbums.
   */
  home: string
  read: Reader
  time: number
  /**
   * Same as read unless hide is given another. An open event in a group that isn’t private may be
   * told to people who can’t open it.
   */
  told: Reader
  what: string
}

/** Two groups, their chats and events, and what people do there. All that is secret has a word of its own. */
export class RightsScene extends RightsBook {
  readonly secrets = new Map<string, Secret>()
  protected readonly sent: {text: string; to: string}[] = []

  /**
   * The world exists only once super() has run, so its push sender is replaced after that. It
   * answers 'sent' each time, so no push fails here.
   */
  constructor() {
    super()
    this.world.sendPush = (to, message) => {
      this.sent.push({text: JSON.stringify(message), to})
      return 'sent'
    }
  }

  /** Compares what happened with what the book says. */
  judge(what: string, isDone: boolean, may: May) {
    // With may false, a thing done breaks the first promise; with may true, a refusal breaks the
    // second. With undefined both hold.
    this.promise(`who may not ${what} can’t`, !isDone || may !== false)
    this.promise(`who may ${what} can`, isDone || may !== true)
    return isDone
  }

  /**
   * Turns a name into a user id and judges nothing. Setup steps use it directly and fall back to
   * an empty id when no answer comes.
   */
  ask = <Answer>(name: string, callable: string, data: object) =>
    this.call<Answer>(this.idOf(name), callable, data)

  /** Somebody does a thing, or is refused: as the book says. */
  async tries(name: string, what: string, may: May, callable: string, data: object) {
    const {refused} = await this.ask(name, callable, data)
    return this.judge(what, refused === undefined, may)
  }

  can = (
    name: string,
    operation: 'read' | 'write',
    path: string,
    value?: unknown,
    query?: object,
  ) => isAllowed(this.world, operation, path.split('/'), personOf(this.idOf(name)), value, query)

  /** As the app writes, past all functions. */
  puts(name: string, what: string, may: May, changes: Record<string, unknown>) {
    // All paths are checked before the first is written, so a change of several paths happens
    // whole or not at all. The write below names no person, which makes this the one place where
    // the rules are asked.
    const isDone = Object.entries(changes).every(([path, value]) =>
      this.can(name, 'write', path, value),
    )
    if (isDone) this.write(changes)
    return this.judge(what, isDone, may)
  }

  /** Makes a word for something secret. */
  hide(what: string, home: string, read: Reader, more: Partial<Secret> = {}) {
    // Words run secret0z, secret1z and so on. The closing z keeps secret1z from being found inside
    // secret12z. The number is the map’s size, so removing an entry would make a later word
    // repeat.
    const word = `secret${this.secrets.size}z`
    this.secrets.set(word, {home, read, time: clock.time, told: read, what, ...more})
    return word
  }

  register(name: string) {
    const userId = this.idOf(name)
    const email = `${name.toLowerCase()}@example.com`
    this.world.accounts.add({displayName: name, email, userId})
    this.write({
      [`userDevices/${userId}/phone/notificationToken`]: userId,
      [`userSettings/${userId}`]: {email, firstName: name, fullName: name},
    })
  }

  /**
   * Needs group.id to be set already. Without an admin role it gives an empty string instead of
   * throwing.
   */
  adminRoleId = ({id}: Group) =>
    this.list<RoleRecord>(`communityRoles/${id}`).find(({roleType}) => roleType === 'admin')?.id ??
    ''

  changeMember = (
    by: string,
    {group, may, what, who}: {group: Group; may: May; what: string; who: string},
    data: object,
  ) =>
    this.tries(by, what, may, 'api-update', {
      communityId: group.id,
      memberUserId: this.idOf(who),
      type: 'communityMember',
      ...data,
    })

  /**
   * A role starts without rights or holders. The push comes before setRights, which asks for the
   * keepers by name.
   */
  async addRole(by: string, name: string) {
    const data = {communityId: this.walkers.id, name, type: 'role'}
    const {answer: id = ''} = await this.ask<string>(by, 'api-create', data)
    this.roles.push({hasRights: false, holders: new Set(), id, name})
    if (name === 'keepers') await this.setRights(by, true)
  }

  async setRights(by: string, isOn: boolean) {
    const {walkers} = this
    const keepers = this.role('keepers')
    const adminRoleIds = [this.adminRoleId(walkers)]
    // The whole set of permissions is sent each time. On gives the admin role and the keepers, off
    // the admin role alone; adminRoleIds is the same both ways, so keepers never become admins.
    const roleIds = isOn ? [...adminRoleIds, keepers.id] : adminRoleIds
    const data = {
      adminRoleIds,
      benefitsWriteRoleIds: roleIds,
      checkInReadRoleIds: roleIds,
      communityId: walkers.id,
      eventsCreateRoleIds: roleIds,
      eventsWriteRoleIds: roleIds,
      pagesWriteRoleIds: roleIds,
      topicsCreateRoleIds: roleIds,
      type: 'rolePermissions',
    }
    const isDone = await this.tries(by, 'change rights', walkers.leads(by), 'api-update', data)
    // The book changes only after a success, so a refused call leaves it in step with the world.
    if (isDone) keepers.hasRights = isOn
  }

  async open() {
    for (const name of names) this.register(name)
    for (const group of this.groups) await this.found(group)
    // Comes after founding, because found counts people as members as soon as they ask to join,
    // which doesn’t fit approval by hand.
    this.write({[`communityProfiles/${this.singers.id}/newMemberApprovalPolicy`]: 'manual'})
    for (const name of ['helpers', 'keepers']) await this.addRole('Hana', name)
    await this.beginChats()
    await this.planEvents()
  }

  /** Each morning bring reminders, digests, and the next date of an event that repeats. */
  pass(days: number) {
    for (let left = days; left > 0; left -= 1) {
      // Goes to 7:30 on the next day, whatever the hour now: from day 10 at 6:00 or at 9:00 it is
      // day 11 at 7:30. Days are stepped through one by one so that the schedule runs on each.
      clock.time = Math.floor(clock.time / DAY + 1) * DAY + 7.5 * HOUR
      runSchedule(this.world)()
    }
  }

  private async found(group: Group) {
    const {answer} = await this.ask<{communityId: string}>('Hana', 'community-createCommunity', {
      name: group.name,
    })
    const communityId = answer?.communityId ?? ''
    // Filled in on the shared object at once, since adminRoleId and changeMember below read it
    // from there.
    group.id = communityId
    this.write({[`communityProfiles/${communityId}/newMemberSettings/phoneNumber`]: true})
    for (const who of names.slice(0, 4)) {
      await this.ask(who, 'members-joinCommunity', {communityId})
      group.join(who)
      // What one has told oneself, either is right.
      const mayRead = (reader: string) =>
        reader === who ? undefined : group.members.has(who) && group.leads(reader)
      // The reader function looks at members and leaders when it is asked, so its answer follows
      // later changes: once the person has left, leaders may no longer read the number.
      const phoneNumber = this.hide(`${who}’s number`, 'communityMemberPrivateInfo', mayRead)
      await this.ask(who, 'members-savePrivateInfo', {communityId, responses: {phoneNumber}})
    }
    group.leaders.add('Hana').add('Ivo')
    // The book already counts Ivo as a leader; this call makes it true in the world, and a refusal
    // would break a promise.
    const change = {group, may: true, what: 'choose leaders', who: 'Ivo'}
    await this.changeMember('Hana', change, {addedRoleIds: [this.adminRoleId(group)]})
    const userIds = ['Ann', 'Ben'].map(this.idOf)
    const topic = {communityId, title: 'All', userIds}
    this.addChat('topic', await this.begin('Hana', 'threads-createTopic', topic), {group})
    // Founding the group makes this thread, so its id is read from the community’s record instead
    // of coming from begin.
    const announcementsId = this.read<string>(`communities/${communityId}/announcementThreadId`)
    this.addChat('announcements', announcementsId ?? '', {group})
    const title = this.hide('a page', 'documents', group.admits)
    const ownerId = this.idOf('Hana')
    this.write({[`documents/page${communityId}`]: {communityId, ownerId, title}})
  }

  private async begin(by: string, callable: string, data: object) {
    const {answer} = await this.ask<{threadId: string}>(by, callable, data)
    return answer?.threadId ?? ''
  }

  private addChat(kind: string, id: string, more: Partial<Chat> & {with?: string[]} = {}) {
    // The names under with are taken out so that they don’t land in the record as a field. They
    // fill named, and people with the current time; the other fields override the defaults.
    const {with: people = [], ...fields} = more
    this.chats.push({
      id,
      kind,
      named: new Set(people),
      people: new Map(people.map(who => [who, clock.time])),
      speakers: new Set(),
      ...fields,
    })
  }

  private async beginChats() {
    const {walkers: group} = this
    const role = this.role('helpers')
    const communityId = group.id
    const create = (data: object) =>
      this.begin('Hana', 'chat-createCommunityChat', {communityId, title: 'Surprise', ...data})
    // Ann is the caller, so she isn’t among the userIds, yet the book must list her: write('Ben')
    // makes a chat of Ann and Ben.
    const write = (...people: string[]) =>
      this.begin('Ann', 'chat-createNewChat', {userIds: people.map(this.idOf)})
    this.addChat('helpers’ chat', await create({roleIds: [role.id]}), {
      founder: 'Hana',
      group,
      role,
      with: ['Hana'],
    })
    const userIds = [this.idOf('Ann')]
    const ofTwo = {founder: 'Hana', group, with: ['Hana', 'Ann']}
    this.addChat('private topic', await create({userIds}), ofTwo)
    const ofThree = {founder: 'Ann', with: ['Hana', 'Ann', 'Ben']}
    this.addChat('group chat', await write('Hana', 'Ben'), ofThree)
    this.addChat('direct chat', await write('Ben'), {founder: 'Ann', with: ['Ann', 'Ben']})
    // Holding the role isn’t enough without being admitted to the group. Whoever writes for the
    // group needs no role.
    const mayUse = (who: string) =>
      (role.holders.has(who) && group.admits(who)) || this.writes(group, who)
    const benefit = {
      communityId,
      discount: {code: this.hide('the helpers’ code', 'benefits', mayUse)},
      name: 'Tea',
      roleIds: {[role.id]: true},
      type: 'exclusive',
    }
    const {answer: benefitId = ''} = await this.ask<string>('Hana', 'api-create', {
      benefit,
      type: 'benefit',
    })
    // The benefit’s own id serves as the id of its chat, as an event’s id does in plan.
    this.addChat('benefit’s chat', benefitId, {group})
  }

  private async planEvents() {
    const {walkers: group} = this
    const role = this.role('helpers')
    const roleIds = {[role.id]: true}
    const weekly = {recurrenceInterval: 1, recurrenceUnits: 'weeks', roleIds}
    await this.plan('the open event', {group, isOpen: true}, {requiresCommunitySignUp: false})
    await this.plan('the members’ event', {group}, {requiresCommunitySignUp: true})
    await this.plan('the helpers’ event', {group, role}, weekly)
    await this.plan('the draft', {group, hosts: new Set(['Hana', 'Ann']), isDraft: true})
    await this.plan('Ann’s own event', {hosts: new Set(['Ann'])})
  }

  private async plan(name: string, more: Partial<Event>, fields: object = {}) {
    // The id stays empty until the call below answers. The readers hold this very object, so they
    // see the id and any later answers or hosts.
    const event: Event = {answers: new Map(), hosts: new Set(['Hana']), id: '', name, ...more}
    const {group, hosts, isDraft, isOpen} = event
    const told = (who: string) => (isOpen && !group?.isPrivate) || this.isFor(event, who)
    const word = this.hide(`the name of ${name}`, 'events', who => this.opens(event, who), {told})
    // The first host in the set creates the event: Hana for the draft, Ann for her own.
    const [founder = ''] = hosts
    const {answer: id = ''} = await this.ask<string>(founder, 'events-createEvent', {
      event: {
        communityId: group?.id,
        hostUserIds: Object.fromEntries([...hosts].map(who => [this.idOf(who), true])),
        name: word,
        timestamp: eventStart,
        timezone: 'UTC',
        ...fields,
      },
      eventType: isDraft ? 'draft' : 'live',
    })
    event.id = id
    this.events.push(event)
    this.addChat(`chat of ${name}`, id, {event})
    // Of those who have only been asked, or are interested, no rule tells.
    const isThere = (who: string) =>
      !['invited', 'maybe'].includes(event.answers.get(who)?.going ?? '') || undefined
    // Here isThere never says no: it gives undefined for 'invited' and 'maybe', and true for the
    // rest, even without an answer. A clear no can come only from isFor.
    const maySee = (who: string) => all(this.isFor(event, who), isThere(who))
    const photoId = this.hide(`a photo of ${name}`, 'mediaAlbums', maySee)
    const photo = {file: {}, media: {ownerId: this.idOf('Hana'), photoId}, order: clock.time}
    // The secret word is both the key in the path and a value in the record.
    this.write({[`mediaAlbums/${id}/${photoId}`]: photo})
  }
}
