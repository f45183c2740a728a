import {HOUR} from '../durations.ts'
import {
  buy,
  cancelRegistration,
  changeParty,
  completeAuthentication,
  openCheckout,
  reloadCheckout,
  submitOpenCheckout,
} from './eventCheckout.ts'
import {host, otherLeader} from './EventState.ts'
import type {EventState} from './EventState.ts'
import {clock} from './findViolations.ts'
import type {PickItem, Step} from './findViolations.ts'
import {cardNames} from './SimulatedWorld.ts'

type ActionStep = Omit<Step<EventState>, 'kind'>
type Action = {
  kind: string
  createStep: (name: string, pick: PickItem) => ActionStep
  weight: number
}

const remove = (state: EventState, memberUserId: string, by = memberUserId) =>
  state.callAs(by, 'api-remove', {
    communityId: state.groupId,
    memberUserId,
    type: 'communityMember',
  })

const validCards = ['a valid card', 'the saved card'] as const
const phones = [0, 0, 1] as const

/** Actions of guests. */
const guestActions: Action[] = [
  {
    kind: 'buys',
    createStep: (name, pick) => {
      const card = pick([...cardNames, 'a valid card', 'a valid card', 'the saved card'] as const)
      const purchase = {
        authentication: pick(['yes', 'yes', 'later', 'no'] as const),
        card,
        count: pick([0, 0, 0, 1, 2]),
        type: pick(['ticket', 'ticket', 'ticket', 'ticket', 'vip', 'free']),
      }
      const confirmation = card.includes('3-D Secure')
        ? `, confirms: ${purchase.authentication}`
        : ''
      return {
        run: state => buy(state, name, purchase),
        description: `${name} buys the ticket “${purchase.type}” (additional guests: ${purchase.count}, payment: ${card}${confirmation})`,
      }
    },
    weight: 24,
  },
  {
    kind: 'opens a checkout',
    createStep: (name, pick) => {
      const card = pick([
        ...validCards,
        'the saved card',
        'a card that always requires 3-D Secure',
      ] as const)
      const [count, phone] = [pick([0, 0, 1]), pick(phones)]
      const purchase = {card, count, phone, type: pick(['ticket', 'ticket', 'vip'])}
      return {
        run: state => openCheckout(state, name, purchase),
        description: `${name} opens the checkout for the ticket “${purchase.type}” on phone ${phone} (additional guests: ${count}, payment: ${card})`,
      }
    },
    weight: 20,
  },
  {
    kind: 'reloads a checkout',
    createStep: (name, pick) => {
      const phone = pick(phones)
      return {
        run: state => reloadCheckout(state, name, phone),
        description: `the checkout on ${name}’s phone ${phone} reloads`,
      }
    },
    weight: 4,
  },
  {
    kind: 'submits an open checkout',
    createStep: (name, pick) => {
      const [authentication, phone] = [pick(['yes', 'later'] as const), pick(phones)]
      return {
        run: state => submitOpenCheckout(state, name, phone, authentication),
        description: `${name} presses “Purchase” on phone ${phone} (confirms 3-D Secure: ${authentication})`,
      }
    },
    weight: 16,
  },
  {
    kind: 'changes additional guests',
    createStep: (name, pick) => {
      const card = pick(validCards)
      const change = pick([
        'adds a guest',
        'removes a guest',
        'renames a guest',
        'replaces a guest',
        'replaces a guest',
      ] as const)
      return {
        run: state => changeParty(state, name, {card, change}),
        description: `${name} ${change}, and pays with ${card} if required`,
      }
    },
    weight: 12,
  },
  {
    kind: 'completes 3-D Secure',
    createStep: (name, pick) => {
      const answer = pick(['yes', 'yes', 'no'] as const)
      return {
        run: state => completeAuthentication(state, name, answer),
        description: `${name} ${answer === 'yes' ? 'confirms' : 'declines'} the pending 3-D Secure request`,
      }
    },
    weight: 4,
  },
  {
    kind: 'cancels',
    createStep: name => ({
      run: state => cancelRegistration(state, name),
      description: `${name} cancels`,
    }),
    weight: 8,
  },
  {
    kind: 'saves a card',
    createStep: (name, pick) => {
      const card = pick(cardNames)
      return {
        run: state => state.saveCard(name, card),
        description: `${name} saves ${card} in “My Payments”`,
      }
    },
    weight: 8,
  },
  {
    kind: 'pays debts',
    createStep: name => ({
      run: async state => {
        for (const {id} of state.listDebts(name)) {
          await state.callAs(name, 'stripe-processIncompletePayment', {paymentId: id})
        }
      },
      description: `${name} pays all debts in “My Payments”`,
    }),
    weight: 4,
  },
  {
    kind: 'joins',
    createStep: name => ({run: state => state.join(name), description: `${name} joins the group`}),
    weight: 2,
  },
  {
    kind: 'leaves',
    createStep: name => ({
      run: state => remove(state, name),
      description: `${name} leaves the group`,
    }),
    weight: 4,
  },
  {
    kind: 'deletes the account',
    createStep: name => ({
      run: async state => {
        const {error} = await state.callAs(name, 'user-deleteAccount')
        state.guest(name).hasDeletedAccount ||= !error
      },
      description: `${name} deletes their account`,
    }),
    weight: 3,
  },
]

/** Actions of leaders and hosts that affect a guest. */
const guestManagementActions: Action[] = [
  {
    kind: 'is removed',
    createStep: name => ({
      run: state => remove(state, name, host),
      description: `${host} removes ${name} from the group`,
    }),
    weight: 2,
  },
  ...[host, otherLeader].map((leader, index): Action => ({
    kind: `is banned by ${leader}`,
    createStep: name => ({
      run: state => {
        const ban = {communityId: state.groups[index], memberId: name}
        return state.callAs(leader, 'members-banMember', ban)
      },
      description: `${leader} bans ${name} from ${index ? 'the second group' : 'the group'}`,
    }),
    weight: 2,
  })),
  {
    kind: 'is removed from the event',
    createStep: name => ({
      run: state => state.sendRsvp(name, '', {by: host}),
      description: `the host removes ${name} from the event`,
    }),
    weight: 4,
  },
  {
    kind: 'is added to the event',
    createStep: name => ({
      run: async state => {
        if (state.isGoing(name)) return
        const party = {by: host, registrationTypeId: 'ticket'}
        const {error} = await state.sendRsvp(name, 'yes', party)
        // The payment for another ticket doesn't count for this one.
        const guest = state.guest(name)
        if (!error && guest.quote && guest.quote.typeId !== 'ticket') {
          Object.assign(guest, {isFree: true, quote: undefined})
        }
      },
      description: `the host adds ${name} to the event`,
    }),
    weight: 2,
  },
  {
    kind: 'gets an additional guest',
    createStep: name => ({
      run: state => {
        const {guests = {}, registrationTypeId} = state.getAttendance(name)
        const party = {
          guests: {...guests, [`h${clock.time}`]: {fullName: 'Guest'}},
          registrationTypeId,
        }
        return state.isGoing(name) && state.sendRsvp(name, 'yes', {by: host, ...party})
      },
      description: `the host adds an additional guest to ${name}’s registration`,
    }),
    weight: 3,
  },
  {
    kind: 'is checked in',
    createStep: name => ({
      run: state => {
        const visit = {checkedIn: true, registrationTypeId: 'ticket', userId: name}
        return state.callAs(host, 'events-checkInAttendee', visit)
      },
      description: `the host checks ${name} in`,
    }),
    weight: 2,
  },
  {
    kind: 'moves to the front of the waitlist',
    createStep: name => ({
      run: state => state.callAs(host, 'events-adjustWaitlist', {position: 1, userId: name}),
      description: `the host moves ${name} to the front of the waitlist`,
    }),
    weight: 4,
  },
  {
    kind: 'gets a price',
    createStep: (name, pick) => {
      const priceInCentsOverride = pick([0, 400, 1000, 3000])
      return {
        run: async state => {
          const price = {priceInCentsOverride, userId: name}
          const {error} = await state.callAs(host, 'events-updatePriceForAttendee', price)
          const {quote} = state.guest(name)
          if (!error && quote) quote.ticketPrice = priceInCentsOverride
        },
        description: `the host sets a price of $${priceInCentsOverride / 100} for ${name}`,
      }
    },
    weight: 4,
  },
  {
    kind: 'is refunded',
    createStep: name => ({
      run: state => {
        if (!state.event || !(state.refund(name) ?? state.cancelDebt(name))) return
        state.buyer = name
        // The place costs nothing from now on.
        Object.assign(state.guest(name), {isFree: true, quote: undefined})
      },
      description: `in Stripe’s dashboard, ${name}’s payment is refunded, or the debt canceled`,
    }),
    weight: 3,
  },
  {
    kind: 'gets a discount',
    createStep: (name, pick) => {
      const percent = pick([0, 50, 100])
      return {
        run: state =>
          state.write({
            [`communityRoleMembers/${state.groupId}/${name}/${name}`]: true,
            [`communityRoles/${state.groupId}/${name}`]: {
              benefits: {eventDiscountPercent: percent / 100},
              id: name,
            },
          }),
        description: `${name}’s role now gives a discount of ${percent}%`,
      }
    },
    weight: 2,
  },
]

/** Changes of the event, and passing time. */
const eventChanges: Action[] = [
  {
    kind: 'changes hosts',
    createStep: (name, pick) => {
      const hosts = pick([[host], [host, name]])
      return {
        run: state =>
          state.updateEvent({hostUserIds: Object.fromEntries(hosts.map(id => [id, true]))}),
        description: `the event’s hosts are now ${hosts.join(' and ')}`,
      }
    },
    weight: 8,
  },
  {
    kind: 'changes prices',
    createStep: (name, pick) => {
      const priceInCents = pick([0, 500, 1000, 2000])
      const guestSettings = {max: 3, priceInCents: pick([0, 500, 1500])}
      const ticket = {guestSettings, order: 1, priceInCents}
      const guestPrice = guestSettings.priceInCents / 100
      return {
        run: async state => {
          await state.updateEvent({registrationTypes: {...state.event?.registrationTypes, ticket}})
          // The checkout on phone 1 doesn't reload.
          await reloadCheckout(state, name, 0)
        },
        description: `a ticket now costs $${priceInCents / 100}, and $${guestPrice} for additional guests; the checkout on ${name}’s phone 0 reloads`,
      }
    },
    weight: 10,
  },
  {
    kind: 'closes a ticket',
    createStep: () => ({
      run: state => {
        const {ticket, ...others} = state.event?.registrationTypes ?? {}
        return state.updateEvent({
          registrationTypes: {...others, ticket: {...ticket, closed: true}},
        })
      },
      description: 'the ticket is closed',
    }),
    weight: 3,
  },
  {
    kind: 'changes fees',
    createStep: (_, pick) => {
      const absorbFees = pick([true, false])
      return {
        run: state => state.updateEvent({absorbFees}),
        description: absorbFees ? 'the group now pays the fees' : 'guests now pay the fees',
      }
    },
    weight: 4,
  },
  {
    kind: 'changes currency',
    createStep: (_, pick) => {
      const currency = pick(['usd', 'eur'])
      return {
        run: state => state.updateEvent({currency}),
        description: `the event’s currency is now ${currency}`,
      }
    },
    weight: 2,
  },
  {
    // No kind, because changes of dates only matter as passing time.
    kind: '',
    createStep: (_, pick) => {
      const hours = pick([-1, 12, 24, 72, 200])
      return {
        run: state => state.updateEvent({billingCutoffHours: hours}),
        description: `guests are now charged ${hours < 0 ? 'immediately' : `${hours} hours before the event`}`,
      }
    },
    weight: 4,
  },
  {
    kind: '',
    createStep: (_, pick) => {
      const hours = pick([0.5, 1, 12, 48, 120, 240])
      return {
        run: state => state.updateEvent({timestamp: clock.time + hours * HOUR}),
        description: `the event is moved to ${hours} hours from now`,
      }
    },
    weight: 6,
  },
  {
    kind: '',
    createStep: (_, pick) => {
      const minutes = pick([-30, 30])
      const moment = minutes < 0 ? 'before' : 'after'
      return {
        run: state => state.passTime(Math.max(0, (state.start - clock.time) / HOUR + minutes / 60)),
        description: `time passes until half an hour ${moment} the start`,
      }
    },
    weight: 8,
  },
  {
    kind: 'changes the place',
    createStep: () => ({
      run: state => state.updateEvent({location: `Pier ${clock.time}`}),
      description: 'the event takes place somewhere else',
    }),
    weight: 4,
  },
  {
    kind: 'changes the capacity',
    createStep: (_, pick) => {
      const attendanceCapacity = pick([1, 1, 2, 3, null])
      return {
        run: state => state.updateEvent({attendanceCapacity}),
        description: `the event’s capacity is now ${attendanceCapacity ?? 'unlimited'}`,
      }
    },
    weight: 8,
  },
  {
    kind: 'gets a co-hosting group',
    createStep: () => ({
      run: async state => {
        const communityId = state.groups[1] ?? ''
        await state.updateEvent({collaborators: {[communityId]: {}}})
        await state.callAs(otherLeader, 'events-collabAcceptInvite', {communityId})
      },
      description: 'the second group accepts to co-host the event',
    }),
    weight: 3,
  },
  {
    kind: 'loses the co-hosting group',
    createStep: () => ({
      run: state => state.updateEvent({collaborators: null}),
      description: 'the second group no longer co-hosts the event',
    }),
    weight: 1,
  },
  {
    kind: 'is canceled',
    createStep: () => ({
      run: state => state.updateEvent({canceled: true}),
      description: 'the event is canceled',
    }),
    weight: 1,
  },
  {
    kind: 'is deleted',
    createStep: () => ({
      run: state => state.callAs(host, 'api-remove', {type: 'event'}),
      description: 'the event is deleted',
    }),
    weight: 1,
  },
  {
    kind: 'repeats webhooks',
    createStep: () => ({
      run: state => state.repeatWebhooks(),
      description: 'Stripe repeats its webhooks',
    }),
    weight: 6,
  },
  {
    kind: 'loses responses',
    createStep: () => ({
      run: state => (state.losesResponses = true),
      description: 'from now on, every response is lost and the call is repeated',
    }),
    weight: 2,
  },
  {
    kind: '',
    createStep: (_, pick) => {
      const hours = pick([0.3, 2, 12, 24, 48, 96])
      return {run: state => state.passTime(hours), description: `${hours} hours pass`}
    },
    weight: 24,
  },
]

export const eventActions = [...guestActions, ...guestManagementActions, ...eventChanges]
