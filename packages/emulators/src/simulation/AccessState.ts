import {isAllowed} from '../accessRules.ts'
import {DAY, HOUR} from '../durations.ts'
import type {RoleRecord} from '../records/membership.ts'
import {runSchedule} from '../schedule.ts'
import {personOf} from '../testWorld.ts'
import {clock} from './findViolations.ts'
import {AccessModel, allOf, eventStart, userNames} from './AccessModel.ts'
import type {Chat, Event, Expected, Group} from './AccessModel.ts'

type Reader = (user: string) => Expected

/** A unique text in confidential data, to find out who can read it. */
export type Secret = {
  author?: string
  /** who can get it in lists and notifications */
  canDiscover: Reader
  /** who can read it at its original path */
  canRead: Reader
  description: string
  /** the database area of the original path */
  homeArea: string
  time: number
}

/** A back end with two groups, their chats and events. All confidential data contains secrets. */
export class AccessState extends AccessModel {
  readonly secrets = new Map<string, Secret>()
  protected readonly sent: {text: string; to: string}[] = []

  constructor() {
    super()
    this.world.sendPush = (to, message) => {
      this.sent.push({text: JSON.stringify(message), to})
      return 'sent'
    }
  }

  /** Compares the result of an action with the model. */
  checkPermission(action: string, isDone: boolean, expected: Expected) {
    this.check(`users without permission can’t ${action}`, !isDone || expected !== false)
    this.check(`users with permission can ${action}`, isDone || expected !== true)
    return isDone
  }

  callAs = <Result>(name: string, callable: string, data: object) =>
    this.call<Result>(this.getUserId(name), callable, data)

  /** Calls a callable, and checks whether its success matches the model. */
  async attempt(name: string, action: string, expected: Expected, callable: string, data: object) {
    const {error} = await this.callAs(name, callable, data)
    return this.checkPermission(action, error === undefined, expected)
  }

  can = (
    name: string,
    operation: 'read' | 'write',
    path: string,
    value?: unknown,
    query?: object,
  ) =>
    isAllowed(this.world, operation, path.split('/'), personOf(this.getUserId(name)), value, query)

  /** Writes directly to the database, as the app does, and checks whether that matches the model. */
  attemptWrite(name: string, action: string, expected: Expected, changes: Record<string, unknown>) {
    const isDone = Object.entries(changes).every(([path, value]) =>
      this.can(name, 'write', path, value),
    )
    if (isDone) this.write(changes)
    return this.checkPermission(action, isDone, expected)
  }

  /** Creates a text to store in confidential data. */
  createSecret(description: string, homeArea: string, canRead: Reader, more: Partial<Secret> = {}) {
    const text = `secret${this.secrets.size}z`
    const secret = {canDiscover: canRead, canRead, description, homeArea, time: clock.time, ...more}
    this.secrets.set(text, secret)
    return text
  }

  register(name: string) {
    const userId = this.getUserId(name)
    const email = `${name.toLowerCase()}@example.com`
    this.world.accounts.add({displayName: name, email, userId})
    this.write({
      [`userDevices/${userId}/phone/notificationToken`]: userId,
      [`userSettings/${userId}`]: {email, firstName: name, fullName: name},
    })
  }

  getAdminRoleId = ({id}: Group) =>
    this.list<RoleRecord>(`communityRoles/${id}`).find(({roleType}) => roleType === 'admin')?.id ??
    ''

  changeMember = (
    by: string,
    {
      group,
      expected,
      action,
      user,
    }: {group: Group; expected: Expected; action: string; user: string},
    data: object,
  ) =>
    this.attempt(by, action, expected, 'api-update', {
      communityId: group.id,
      memberUserId: this.getUserId(user),
      type: 'communityMember',
      ...data,
    })

  async addRole(by: string, name: string) {
    const data = {communityId: this.walkers.id, name, type: 'role'}
    const {result: id = ''} = await this.callAs<string>(by, 'api-create', data)
    this.roles.push({hasPermissions: false, holders: new Set(), id, name})
    if (name === 'keepers') await this.setPermissions(by, true)
  }

  async setPermissions(by: string, isOn: boolean) {
    const {walkers} = this
    const keepers = this.findRole('keepers')
    const adminRoleIds = [this.getAdminRoleId(walkers)]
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
    const isDone = await this.attempt(
      by,
      'change role permissions',
      walkers.isLeader(by),
      'api-update',
      data,
    )
    if (isDone) keepers.hasPermissions = isOn
  }

  async open() {
    for (const name of userNames) this.register(name)
    for (const group of this.groups) await this.createGroup(group)
    this.write({[`communityProfiles/${this.singers.id}/newMemberApprovalPolicy`]: 'manual'})
    for (const name of ['helpers', 'keepers']) await this.addRole('Hana', name)
    await this.createChats()
    await this.createEvents()
  }

  /** Runs the schedule each morning, which sends reminders and digests and repeats events. */
  passTime(days: number) {
    for (let left = days; left > 0; left -= 1) {
      clock.time = Math.floor(clock.time / DAY + 1) * DAY + 7.5 * HOUR
      runSchedule(this.world)()
    }
  }

  private async createGroup(group: Group) {
    const {result} = await this.callAs<{communityId: string}>('Hana', 'community-createCommunity', {
      name: group.name,
    })
    const communityId = result?.communityId ?? ''
    group.id = communityId
    this.write({[`communityProfiles/${communityId}/newMemberSettings/phoneNumber`]: true})
    for (const user of userNames.slice(0, 4)) {
      await this.callAs(user, 'members-joinCommunity', {communityId})
      group.join(user)
      // Whether users can read their own number doesn't matter.
      const mayRead = (reader: string) =>
        reader === user ? undefined : group.members.has(user) && group.isLeader(reader)
      const phoneNumber = this.createSecret(
        `${user}’s number`,
        'communityMemberPrivateInfo',
        mayRead,
      )
      await this.callAs(user, 'members-savePrivateInfo', {communityId, responses: {phoneNumber}})
    }
    group.leaders.add('Hana').add('Ivo')
    const change = {group, expected: true, action: 'choose leaders', user: 'Ivo'}
    await this.changeMember('Hana', change, {addedRoleIds: [this.getAdminRoleId(group)]})
    const userIds = ['Ann', 'Ben'].map(this.getUserId)
    const topic = {communityId, title: 'All', userIds}
    this.addChat('topic', await this.startChat('Hana', 'threads-createTopic', topic), {group})
    const announcementsId = this.read<string>(`communities/${communityId}/announcementThreadId`)
    this.addChat('announcements', announcementsId ?? '', {group})
    const title = this.createSecret('a page', 'documents', group.hasAccess)
    const ownerId = this.getUserId('Hana')
    this.write({[`documents/page${communityId}`]: {communityId, ownerId, title}})
  }

  private async startChat(by: string, callable: string, data: object) {
    const {result} = await this.callAs<{threadId: string}>(by, callable, data)
    return result?.threadId ?? ''
  }

  private addChat(kind: string, id: string, more: Partial<Chat> & {with?: string[]} = {}) {
    const {with: participants = [], ...fields} = more
    this.chats.push({
      id,
      kind,
      addedUsers: new Set(participants),
      participants: new Map(participants.map(user => [user, clock.time])),
      writers: new Set(),
      ...fields,
    })
  }

  private async createChats() {
    const {walkers: group} = this
    const role = this.findRole('helpers')
    const communityId = group.id
    const create = (data: object) =>
      this.startChat('Hana', 'chat-createCommunityChat', {communityId, title: 'Surprise', ...data})
    const write = (...participants: string[]) =>
      this.startChat('Ann', 'chat-createNewChat', {userIds: participants.map(this.getUserId)})
    this.addChat('helpers’ chat', await create({roleIds: [role.id]}), {
      founder: 'Hana',
      group,
      role,
      with: ['Hana'],
    })
    const userIds = [this.getUserId('Ann')]
    const ofTwo = {founder: 'Hana', group, with: ['Hana', 'Ann']}
    this.addChat('private topic', await create({userIds}), ofTwo)
    const ofThree = {founder: 'Ann', with: ['Hana', 'Ann', 'Ben']}
    this.addChat('group chat', await write('Hana', 'Ben'), ofThree)
    this.addChat('direct chat', await write('Ben'), {founder: 'Ann', with: ['Ann', 'Ben']})
    const mayUse = (user: string) =>
      (role.holders.has(user) && group.hasAccess(user)) || this.canWrite(group, user)
    const benefit = {
      communityId,
      discount: {code: this.createSecret('the helpers’ code', 'benefits', mayUse)},
      name: 'Tea',
      roleIds: {[role.id]: true},
      type: 'exclusive',
    }
    const {result: benefitId = ''} = await this.callAs<string>('Hana', 'api-create', {
      benefit,
      type: 'benefit',
    })
    this.addChat('benefit’s chat', benefitId, {group})
  }

  private async createEvents() {
    const {walkers: group} = this
    const role = this.findRole('helpers')
    const roleIds = {[role.id]: true}
    const weekly = {recurrenceInterval: 1, recurrenceUnits: 'weeks', roleIds}
    await this.createEvent(
      'the open event',
      {group, isOpen: true},
      {requiresCommunitySignUp: false},
    )
    await this.createEvent('the members’ event', {group}, {requiresCommunitySignUp: true})
    await this.createEvent('the helpers’ event', {group, role}, weekly)
    await this.createEvent('the draft', {group, hosts: new Set(['Hana', 'Ann']), isDraft: true})
    await this.createEvent('Ann’s own event', {hosts: new Set(['Ann'])})
  }

  private async createEvent(name: string, more: Partial<Event>, fields: object = {}) {
    const event: Event = {answers: new Map(), hosts: new Set(['Hana']), id: '', name, ...more}
    const {group, hosts, isDraft, isOpen} = event
    const canDiscover = (user: string) => (isOpen && !group?.isPrivate) || this.canSee(event, user)
    const secretText = this.createSecret(
      `the name of ${name}`,
      'events',
      user => this.canOpen(event, user),
      {canDiscover},
    )
    const [founder = ''] = hosts
    const {result: id = ''} = await this.callAs<string>(founder, 'events-createEvent', {
      event: {
        communityId: group?.id,
        hostUserIds: Object.fromEntries([...hosts].map(user => [this.getUserId(user), true])),
        name: secretText,
        timestamp: eventStart,
        timezone: 'UTC',
        ...fields,
      },
      eventType: isDraft ? 'draft' : 'live',
    })
    event.id = id
    this.events.push(event)
    this.addChat(`chat of ${name}`, id, {event})
    // Photos can be visible or hidden for users who are only invited or interested.
    const isParticipant = (user: string) =>
      !['invited', 'maybe'].includes(event.answers.get(user)?.going ?? '') || undefined
    const maySee = (user: string) => allOf(this.canSee(event, user), isParticipant(user))
    const photoId = this.createSecret(`a photo of ${name}`, 'mediaAlbums', maySee)
    const photo = {file: {}, media: {ownerId: this.getUserId('Hana'), photoId}, order: clock.time}
    this.write({[`mediaAlbums/${id}/${photoId}`]: photo})
  }
}
