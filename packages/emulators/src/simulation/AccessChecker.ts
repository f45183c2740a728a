import {userNames} from './AccessModel.ts'
import type {Group} from './AccessModel.ts'
import {AccessState} from './AccessState.ts'

const findSecrets = (value: unknown): string[] =>
  JSON.stringify(value ?? '').match(/secret\d+z/g) ?? []

/** Finds all paths in the database that contain a secret. */
function* findSecretPaths(value: unknown, path: string[] = []): Generator<[string, string[]]> {
  if (typeof value === 'string')
    for (const secretText of findSecrets(value)) yield [secretText, path]
  else if (typeof value === 'object' && value !== null) {
    for (const [key, child] of Object.entries(value)) yield* findSecretPaths(child, [...path, key])
  }
}

/** Looks for secrets in everything that each user can read, and in everything that was sent. */
export class AccessChecker extends AccessState {
  /** the secrets that each user could discover after the last step */
  private previouslyKnown = new Map<string, Set<string>>()

  async checkInvariants() {
    this.updateDerivedState()
    this.world.rateLimiter.clear()
    this.checkRoles()
    this.checkDatabase()
    for (const name of userNames) {
      await this.checkResponses(name)
      for (const group of this.groups) this.checkListsAndWrites(group, name)
    }
    this.checkNotifications()
    this.previouslyKnown = new Map(
      userNames.map(name => {
        const discoverable = [...this.secrets].filter(
          ([, {canDiscover}]) => canDiscover(name) !== false,
        )
        return [name, new Set(discoverable.map(([secretText]) => secretText))]
      }),
    )
  }

  private describe = (name: string) =>
    this.formerLeaders.has(name) ? `${name}, a former leader` : name

  private checkRoles() {
    for (const {holders, id, name} of this.roles) {
      const held = this.read<object>(`communityRoleMembers/${this.walkers.id}/${id}`) ?? {}
      const expected = new Set([...holders].map(this.getUserId))
      const isSame = new Set(Object.keys(held)).symmetricDifference(expected).size === 0
      this.check('a role has exactly the expected holders', isSame, name)
    }
  }

  private checkDatabase() {
    for (const [secretText, path] of findSecretPaths(this.world.database.get([]))) {
      const [area = '', , id] = path
      const secret = this.secrets.get(secretText)
      // Users keep notifications that they received while they had access.
      if (!secret || area === 'inbox' || area === 'notifications') continue
      const {homeArea, canRead, time, canDiscover, description} = secret
      // Some areas can only be read with callables, and the next date of a repeated event has other guests.
      const isNextDate = area === 'events' && !this.events.some(event => event.id === id)
      const isReadable =
        area === homeArea && !['benefits', 'mediaAlbums'].includes(area) && !isNextDate
      for (const name of this.ids.keys()) {
        const expected = (area === homeArea ? canRead : canDiscover)(name)
        const query = {i: 'createdAt', sp: time}
        const can = this.can(name, 'read', path.join('/'), undefined, query)
        const details = `${this.describe(name)}, in ${area}`
        this.check(
          `users without access can’t read ${description}`,
          !can || expected !== false,
          details,
        )
        if (isReadable)
          this.check(`users with access can read ${description}`, can || expected !== true, name)
      }
    }
  }

  /** Looks for secrets in the responses of callables that return lists, or records by id. */
  private async checkResponses(name: string) {
    const collectSecrets = async (
      callable: string,
      data: object & {type?: string},
      isById = false,
    ) => {
      const {result} = await this.callAs(name, callable, data)
      for (const secretText of findSecrets(result)) {
        const secret = this.secrets.get(secretText)
        const expected = (isById ? secret?.canRead : secret?.canDiscover)?.(name)
        const details = `${this.describe(name)}, in the response of ${data.type ?? callable}`
        this.check(
          `lists for users without access don’t include ${secret?.description}`,
          expected !== false,
          details,
        )
      }
    }
    const groupTypes = ['communityEvents', 'communityState', 'groupFeed', 'groupPage']
    for (const {id} of this.groups) {
      const group: object = {communityId: id}
      for (const type of groupTypes) await collectSecrets('api-fetch', {...group, type})
      await collectSecrets('events-fetchPendingCommunityEvents', group)
      await collectSecrets('threads-fetchTopicsForCommunity', group)
    }
    for (const type of ['discoveryFeed', 'myEvents', 'standalonePendingEvents']) {
      await collectSecrets('api-fetch', {type})
    }
    for (const {id} of this.events) {
      const event = {albumId: id, eventId: id}
      for (const type of ['event', 'mediaAlbum'])
        await collectSecrets('api-fetch', {...event, type}, true)
    }
  }

  /** Checks access to lists without secrets, and direct writes. */
  private checkListsAndWrites(group: Group, user: string) {
    const {id} = group
    const [isAdmitted, isLeader, isWriter] = [
      group.hasAccess(user),
      group.isLeader(user),
      this.canWrite(group, user),
    ]
    const lists = {
      communityActiveMembers: isAdmitted,
      communityAdmin: isLeader,
      communityAlumni: isLeader,
      communityDraftEvents: isWriter,
      communityEvents: isAdmitted,
      communityPhotos: isAdmitted,
      communityProspects: group.isLeaderOrRep(user),
      'invites/communityInvitees': isLeader,
      'stripe/communityPayments': isLeader,
    }
    for (const [list, expected] of Object.entries(lists)) {
      const isAsExpected = this.can(user, 'read', `${list}/${id}`) === expected
      this.check(`${list} can only be read with access`, isAsExpected, user)
    }
    const writablePaths = {
      [`communities/${id}/settings/isPrivate`]: isLeader,
      [`communityProfiles/${id}/description`]: isLeader,
      [`documents/page${id}/title`]: isWriter,
      [`welcomeMessages/${id}/message`]: isLeader,
    }
    for (const [path, expected] of Object.entries(writablePaths)) {
      const isAsExpected = this.can(user, 'write', path, 'Hello') === expected
      this.check(`${path.split('/', 1)[0]} can only be changed with permission`, isAsExpected, user)
    }
    const userId = this.getUserId(user)
    const isMember = this.read(`communityMembers/${id}/${userId}`) !== null
    const isAsExpected = isMember === group.members.has(user)
    this.check('a group has exactly the expected members', isAsExpected, user)
    const isShown = this.read(`userProfiles/${userId}/groups/${id}`) === true
    const canBeShown = isMember && !group.isPrivate
    this.check('profiles show no private or former groups', !isShown || canBeShown, user)
  }

  /** Looks for secrets in sent messages. Their recipients need access before or after the current step. */
  private checkNotifications() {
    const mails = this.printed.splice(0).flatMap(({line}) => {
      const [, address = '', text = ''] = /^E-mail to (\w+)@[^ ]+ (.*)$/s.exec(line) ?? []
      const name = userNames.find(each => each.toLowerCase() === address)
      return name ? {text, to: this.getUserId(name)} : []
    })
    for (const {text, to} of [...this.sent.splice(0), ...mails]) {
      const name = userNames.find(each => this.getUserId(each) === to)
      for (const secretText of findSecrets(text)) {
        const {author, canDiscover, description = ''} = this.secrets.get(secretText) ?? {}
        if (!name) {
          this.check('a deleted account gets no notifications', false, description)
          continue
        }
        const hadAccess =
          canDiscover?.(name) !== false || this.previouslyKnown.get(name)?.has(secretText) === true
        this.check(
          `users without access aren’t sent ${description}`,
          hadAccess,
          this.describe(name),
        )
        const isBlocked = author !== undefined && this.blocks.has(`${name} ${author}`)
        const isForAll = description.includes('announcements')
        this.check(
          'users get no notifications from users they have blocked',
          !isBlocked || isForAll,
          description,
        )
      }
    }
  }
}
