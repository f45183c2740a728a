import {names} from './RightsBook.ts'
import type {Group} from './RightsBook.ts'
import {RightsScene} from './RightsScene.ts'

const findWords = (value: unknown): string[] =>
  JSON.stringify(value ?? '').match(/secret\d+z/g) ?? []

/** Each place in the database where a word stands. */
function* findPlaces(value: unknown, path: string[] = []): Generator<[string, string[]]> {
  if (typeof value === 'string') for (const word of findWords(value)) yield [word, path]
  else if (typeof value === 'object' && value !== null) {
    for (const [key, child] of Object.entries(value)) yield* findPlaces(child, [...path, key])
  }
}

/** Looks for all that is secret wherever each person can look, and in all that was sent. */
export class WatchedRights extends RightsScene {
  /** what each person could know after the last step */
  private knew = new Map<string, Set<string>>()

  async watch() {
    this.settle()
    this.world.rateLimiter.clear()
    this.judgeRoles()
    this.judgePlaces()
    for (const name of names) {
      await this.judgeAnswers(name)
      for (const group of this.groups) this.judgeRights(group, name)
    }
    this.judgeNews()
    this.knew = new Map(
      names.map(name => {
        const known = [...this.secrets].filter(([, {told}]) => told(name) !== false)
        return [name, new Set(known.map(([word]) => word))]
      }),
    )
  }

  private describe = (name: string) =>
    this.formerLeaders.has(name) ? `${name}, a former leader` : name

  private judgeRoles() {
    for (const {holders, id, name} of this.roles) {
      const held = this.read<object>(`communityRoleMembers/${this.walkers.id}/${id}`) ?? {}
      const expected = new Set([...holders].map(this.idOf))
      const isSame = new Set(Object.keys(held)).symmetricDifference(expected).size === 0
      this.promise('a role is held by those alone who have it now', isSame, name)
    }
  }

  private judgePlaces() {
    for (const [word, path] of findPlaces(this.world.database.get([]))) {
      const [area = '', , id] = path
      const secret = this.secrets.get(word)
      // News that somebody got in time are theirs.
      if (!secret || area === 'inbox' || area === 'notifications') continue
      const {home, read, time, told, what} = secret
      // Functions alone tell of some, and the next date of an event that repeats has other guests.
      const isNextDate = area === 'events' && !this.events.some(event => event.id === id)
      const isReadHere = area === home && !['benefits', 'mediaAlbums'].includes(area) && !isNextDate
      for (const name of this.ids.keys()) {
        const may = (area === home ? read : told)(name)
        const query = {i: 'createdAt', sp: time}
        const can = this.can(name, 'read', path.join('/'), undefined, query)
        const fact = `${this.describe(name)}, at ${area}`
        this.promise(`nobody reads ${what} without a reason`, !can || may !== false, fact)
        if (isReadHere) this.promise(`who has a reason reads ${what}`, can || may !== true, name)
      }
    }
  }

  /** What the back end answers to whoever asks for lists, or for what they know the id of. */
  private async judgeAnswers(name: string) {
    const look = async (callable: string, data: object & {type?: string}, isById = false) => {
      const {answer} = await this.ask(name, callable, data)
      for (const word of findWords(answer)) {
        const secret = this.secrets.get(word)
        const may = (isById ? secret?.read : secret?.told)?.(name)
        const fact = `${this.describe(name)}, by ${data.type ?? callable}`
        this.promise(`nobody is shown ${secret?.what} without a reason`, may !== false, fact)
      }
    }
    const ofGroups = ['communityEvents', 'communityState', 'groupFeed', 'groupPage']
    for (const {id} of this.groups) {
      const group: object = {communityId: id}
      for (const type of ofGroups) await look('api-fetch', {...group, type})
      await look('events-fetchPendingCommunityEvents', group)
      await look('threads-fetchTopicsForCommunity', group)
    }
    for (const type of ['discoveryFeed', 'myEvents', 'standalonePendingEvents']) {
      await look('api-fetch', {type})
    }
    for (const {id} of this.events) {
      const event = {albumId: id, eventId: id}
      for (const type of ['event', 'mediaAlbum']) await look('api-fetch', {...event, type}, true)
    }
  }

  /** Places without words, and what may be written past all functions. */
  private judgeRights(group: Group, who: string) {
    const {id} = group
    const [isAdmitted, isLeader, isWriter] = [
      group.admits(who),
      group.leads(who),
      this.writes(group, who),
    ]
    const lists = {
      communityActiveMembers: isAdmitted,
      communityAdmin: isLeader,
      communityAlumni: isLeader,
      communityDraftEvents: isWriter,
      communityEvents: isAdmitted,
      communityPhotos: isAdmitted,
      communityProspects: group.greets(who),
      'invites/communityInvitees': isLeader,
      'stripe/communityPayments': isLeader,
    }
    for (const [list, may] of Object.entries(lists)) {
      const isRight = this.can(who, 'read', `${list}/${id}`) === may
      this.promise(`${list} is for those alone whom it is for`, isRight, who)
    }
    const places = {
      [`communities/${id}/settings/isPrivate`]: isLeader,
      [`communityProfiles/${id}/description`]: isLeader,
      [`documents/page${id}/title`]: isWriter,
      [`welcomeMessages/${id}/message`]: isLeader,
    }
    for (const [path, may] of Object.entries(places)) {
      const isRight = this.can(who, 'write', path, 'Hello') === may
      this.promise(`${path.split('/', 1)[0]} is changed by those alone who may`, isRight, who)
    }
    const userId = this.idOf(who)
    const isMember = this.read(`communityMembers/${id}/${userId}`) !== null
    const isRight = isMember === group.members.has(who)
    this.promise('whoever has a reason belongs to a group, and nobody else', isRight, who)
    const isShown = this.read(`userProfiles/${userId}/groups/${id}`) === true
    const mayShow = isMember && !group.isPrivate
    this.promise('profiles show no private or former group', !isShown || mayShow, who)
  }

  /** Whatever was sent in this step was for somebody who could know it before or after. */
  private judgeNews() {
    const mails = this.notices.splice(0).flatMap(({line}) => {
      const [, address = '', text = ''] = /^E-mail to (\w+)@[^ ]+ (.*)$/s.exec(line) ?? []
      const name = names.find(each => each.toLowerCase() === address)
      return name ? {text, to: this.idOf(name)} : []
    })
    for (const {text, to} of [...this.sent.splice(0), ...mails]) {
      const name = names.find(each => this.idOf(each) === to)
      for (const word of findWords(text)) {
        const {author, told, what = ''} = this.secrets.get(word) ?? {}
        if (!name) {
          this.promise('a deleted account gets no news', false, what)
          continue
        }
        const mayKnow = told?.(name) !== false || this.knew.get(name)?.has(word) === true
        this.promise(`nobody is sent ${what} without a reason`, mayKnow, this.describe(name))
        const isCut = author !== undefined && this.blocks.has(`${name} ${author}`)
        const isForAll = what.includes('announcements')
        this.promise('nobody hears from whom they have blocked', !isCut || isForAll, what)
      }
    }
  }
}
