import {HOUR} from '../durations.ts'
import {
  answerBank,
  buy,
  cancel,
  changeParty,
  openCheckout,
  pressLater,
  readAgain,
} from './eventCheckout.ts'
import {host, otherLeader} from './EventScene.ts'
import type {EventScene} from './EventScene.ts'
import {clock} from './histories.ts'
import type {Pick, Step} from './histories.ts'
import {cardNames} from './SimulatedWorld.ts'

type Made = Omit<Step<EventScene>, 'kind'>
type Action = {kind: string; make: (name: string, pick: Pick) => Made; often: number}

const remove = (scene: EventScene, memberUserId: string, by = memberUserId) =>
  scene.act(by, 'api-remove', {
    communityId: scene.groupId,
    memberUserId,
    type: 'communityMember',
  })

const goodCards = ['a good card', 'the saved card'] as const
const phones = [0, 0, 1] as const

/** What a guest does. */
const ofGuests: Action[] = [
  {
    kind: 'buys',
    make: (name, pick) => {
      const card = pick([...cardNames, 'a good card', 'a good card', 'the saved card'] as const)
      const purchase = {
        bank: pick(['yes', 'yes', 'later', 'no'] as const),
        card,
        count: pick([0, 0, 0, 1, 2]),
        type: pick(['ticket', 'ticket', 'ticket', 'ticket', 'vip', 'free']),
      }
      const answer = card.includes('asks') ? ` (answer: ${purchase.bank})` : ''
      return {
        run: scene => buy(scene, name, purchase),
        words: `${name} buys a ${purchase.type} with ${purchase.count} guests and ${card}${answer}`,
      }
    },
    often: 24,
  },
  {
    kind: 'reads',
    make: (name, pick) => {
      const card = pick([...goodCards, 'the saved card', 'a card that always asks'] as const)
      const [count, phone] = [pick([0, 0, 1]), pick(phones)]
      const purchase = {card, count, phone, type: pick(['ticket', 'ticket', 'vip'])}
      return {
        run: scene => openCheckout(scene, name, purchase),
        words: `${name} opens the checkout of a ${purchase.type} with ${count} guests and ${card} on phone ${phone}`,
      }
    },
    often: 20,
  },
  {
    kind: 'reads again',
    make: (name, pick) => {
      const phone = pick(phones)
      return {
        run: scene => readAgain(scene, name, phone),
        words: `the checkout on ${name}’s phone ${phone} asks for its total again`,
      }
    },
    often: 4,
  },
  {
    kind: 'presses',
    make: (name, pick) => {
      const [bank, phone] = [pick(['yes', 'later'] as const), pick(phones)]
      return {
        run: scene => pressLater(scene, name, phone, bank),
        words: `${name} presses “Purchase” on phone ${phone} (answer: ${bank})`,
      }
    },
    often: 16,
  },
  {
    kind: 'changes the party',
    make: (name, pick) => {
      const card = pick(goodCards)
      const change = pick([
        'adds a guest',
        'removes a guest',
        'renames a guest',
        'replaces a guest',
        'replaces a guest',
      ] as const)
      return {
        run: scene => changeParty(scene, name, {card, change}),
        words: `${name} ${change}, and pays with ${card} if asked to`,
      }
    },
    often: 12,
  },
  {
    kind: 'answers the bank',
    make: (name, pick) => {
      const answer = pick(['yes', 'yes', 'no'] as const)
      return {
        run: scene => answerBank(scene, name, answer),
        words: `${name} says ${answer} to the bank’s open question`,
      }
    },
    often: 4,
  },
  {
    kind: 'cancels',
    make: name => ({run: scene => cancel(scene, name), words: `${name} cancels`}),
    often: 8,
  },
  {
    kind: 'saves a card',
    make: (name, pick) => {
      const card = pick(cardNames)
      return {
        run: scene => scene.saveCard(name, card),
        words: `${name} saves ${card} in My Payments`,
      }
    },
    often: 8,
  },
  {
    kind: 'pays debts',
    make: name => ({
      run: async scene => {
        for (const {id} of scene.debtsOf(name)) {
          await scene.act(name, 'stripe-processIncompletePayment', {paymentId: id})
        }
      },
      words: `${name} presses each “Pay” in My Payments`,
    }),
    often: 4,
  },
  {
    kind: 'joins',
    make: name => ({run: scene => scene.join(name), words: `${name} joins the group`}),
    often: 2,
  },
  {
    kind: 'leaves',
    make: name => ({run: scene => remove(scene, name), words: `${name} leaves the group`}),
    often: 4,
  },
  {
    kind: 'deletes the account',
    make: name => ({
      run: async scene => {
        const {refused} = await scene.act(name, 'user-deleteAccount')
        scene.guest(name).isGone ||= !refused
      },
      words: `${name} deletes their account`,
    }),
    often: 3,
  },
]

/** What leaders and hosts do with a guest. */
const toGuests: Action[] = [
  {
    kind: 'is removed',
    make: name => ({
      run: scene => remove(scene, name, host),
      words: `a leader removes ${name} from the group`,
    }),
    often: 2,
  },
  ...[host, otherLeader].map((leader, index): Action => ({
    kind: `is banned by ${leader}`,
    make: name => ({
      run: scene => {
        const place = {communityId: scene.groups[index], memberId: name}
        return scene.act(leader, 'members-banMember', place)
      },
      words: `${index ? 'the other group' : 'the group'} bans ${name}`,
    }),
    often: 2,
  })),
  {
    kind: 'is taken off',
    make: name => ({
      run: scene => scene.answer(name, '', {by: host}),
      words: `the host takes ${name} off the list`,
    }),
    often: 4,
  },
  {
    kind: 'is put on',
    make: name => ({
      run: async scene => {
        if (scene.isComing(name)) return
        const place = {by: host, registrationTypeId: 'ticket'}
        const {refused} = await scene.answer(name, 'yes', place)
        // What they had paid for another ticket is no payment for this one.
        const guest = scene.guest(name)
        if (!refused && guest.told && guest.told.typeId !== 'ticket') {
          Object.assign(guest, {isFree: true, told: undefined})
        }
      },
      words: `the host puts ${name} on the list`,
    }),
    often: 2,
  },
  {
    kind: 'is given a guest',
    make: name => ({
      run: scene => {
        const {guests = {}, registrationTypeId} = scene.answerOf(name)
        const party = {
          guests: {...guests, [`h${clock.time}`]: {fullName: 'Guest'}},
          registrationTypeId,
        }
        return scene.isComing(name) && scene.answer(name, 'yes', {by: host, ...party})
      },
      words: `the host puts a guest into ${name}’s party`,
    }),
    often: 3,
  },
  {
    kind: 'is checked in',
    make: name => ({
      run: scene => {
        const visit = {checkedIn: true, registrationTypeId: 'ticket', userId: name}
        return scene.act(host, 'events-checkInAttendee', visit)
      },
      words: `the host checks ${name} in`,
    }),
    often: 2,
  },
  {
    kind: 'moves forward',
    make: name => ({
      run: scene => scene.act(host, 'events-adjustWaitlist', {position: 1, userId: name}),
      words: `the host moves ${name} to the front of the queue`,
    }),
    often: 4,
  },
  {
    kind: 'gets a price',
    make: (name, pick) => {
      const own = pick([0, 400, 1000, 3000])
      return {
        run: async scene => {
          const price = {priceInCentsOverride: own, userId: name}
          const {refused} = await scene.act(host, 'events-updatePriceForAttendee', price)
          const {told} = scene.guest(name)
          if (!refused && told) told.own = own
        },
        words: `the host sets a price of $${own / 100} for ${name}`,
      }
    },
    often: 4,
  },
  {
    kind: 'gets a discount',
    make: (name, pick) => {
      const off = pick([0, 50, 100])
      return {
        run: scene =>
          scene.write({
            [`communityRoleMembers/${scene.groupId}/${name}/${name}`]: true,
            [`communityRoles/${scene.groupId}/${name}`]: {
              benefits: {eventDiscountPercent: off / 100},
              id: name,
            },
          }),
        words: `${name}’s role now takes ${off}% off the price`,
      }
    },
    often: 2,
  },
]

/** What happens to the event. */
const ofEvent: Action[] = [
  {
    kind: 'changes hosts',
    make: (name, pick) => {
      const hosts = pick([[host], [host, name]])
      return {
        run: scene => scene.edit({hostUserIds: Object.fromEntries(hosts.map(id => [id, true]))}),
        words: `the event’s hosts are now ${hosts.join(' and ')}`,
      }
    },
    often: 8,
  },
  {
    kind: 'changes prices',
    make: (name, pick) => {
      const priceInCents = pick([0, 500, 1000, 2000])
      const guestSettings = {max: 3, priceInCents: pick([0, 500, 1500])}
      const ticket = {guestSettings, order: 1, priceInCents}
      const ofGuests = guestSettings.priceInCents / 100
      return {
        run: async scene => {
          await scene.edit({registrationTypes: {...scene.event?.registrationTypes, ticket}})
          // The other phone sleeps.
          await readAgain(scene, name, 0)
        },
        words: `a ticket now costs $${priceInCents / 100}, and $${ofGuests} for guests; ${name}’s phone 0 follows`,
      }
    },
    often: 10,
  },
  {
    kind: 'closes a ticket',
    make: () => ({
      run: scene => {
        const {ticket, ...others} = scene.event?.registrationTypes ?? {}
        return scene.edit({registrationTypes: {...others, ticket: {...ticket, closed: true}}})
      },
      words: 'the ticket is closed',
    }),
    often: 3,
  },
  {
    kind: 'changes fees',
    make: (_, pick) => {
      const absorbFees = pick([true, false])
      return {
        run: scene => scene.edit({absorbFees}),
        words: absorbFees ? 'the group bears the fees' : 'guests pay the fees',
      }
    },
    often: 4,
  },
  {
    kind: 'changes currency',
    make: (_, pick) => {
      const currency = pick(['usd', 'eur'])
      return {
        run: scene => scene.edit({currency}),
        words: `the event is sold in ${currency}`,
      }
    },
    often: 2,
  },
  {
    // However the day came, what went wrong on it has another cause.
    kind: '',
    make: (_, pick) => {
      const hours = pick([-1, 12, 24, 72, 200])
      return {
        run: scene => scene.edit({billingCutoffHours: hours}),
        words: `the event now charges ${hours < 0 ? 'at once' : `${hours} hours before`}`,
      }
    },
    often: 4,
  },
  {
    kind: '',
    make: (_, pick) => {
      const hours = pick([0.5, 1, 12, 48, 120, 240])
      return {
        run: scene => scene.edit({timestamp: clock.time + hours * HOUR}),
        words: `the event is moved to ${hours} hours from now`,
      }
    },
    often: 6,
  },
  {
    kind: '',
    make: (_, pick) => {
      const minutes = pick([-30, 30])
      const moment = minutes < 0 ? 'before' : 'after'
      return {
        run: scene => scene.pass(Math.max(0, (scene.start - clock.time) / HOUR + minutes / 60)),
        words: `time passes until half an hour ${moment} the start`,
      }
    },
    often: 8,
  },
  {
    kind: 'changes places',
    make: (_, pick) => {
      const places = pick([1, 1, 2, 3, null])
      return {
        run: scene => scene.edit({attendanceCapacity: places}),
        words: `the event has ${places ?? 'any number of'} places`,
      }
    },
    often: 8,
  },
  {
    kind: 'is shared',
    make: () => ({
      run: async scene => {
        const communityId = scene.groups[1] ?? ''
        await scene.edit({collaborators: {[communityId]: {}}})
        await scene.act(otherLeader, 'events-collabAcceptInvite', {communityId})
      },
      words: 'the other group holds the event too',
    }),
    often: 3,
  },
  {
    kind: 'is held alone',
    make: () => ({
      run: scene => scene.edit({collaborators: null}),
      words: 'the first group holds the event alone',
    }),
    often: 1,
  },
  {
    kind: 'is canceled',
    make: () => ({run: scene => scene.edit({canceled: true}), words: 'the event is canceled'}),
    often: 1,
  },
  {
    kind: 'is deleted',
    make: () => ({
      run: scene => scene.act(host, 'api-remove', {type: 'event'}),
      words: 'the event is deleted',
    }),
    often: 1,
  },
  {
    kind: 'loses answers',
    make: () => ({
      run: scene => (scene.losesAnswers = true),
      words: 'from now on each answer gets lost, and is asked for again',
    }),
    often: 2,
  },
  {
    kind: '',
    make: (_, pick) => {
      const hours = pick([0.3, 2, 12, 24, 48, 96])
      return {run: scene => scene.pass(hours), words: `${hours} hours pass`}
    },
    often: 24,
  },
]

export const eventActions = [...ofGuests, ...toGuests, ...ofEvent]
