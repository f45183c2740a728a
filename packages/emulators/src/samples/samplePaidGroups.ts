import {DAY} from '../durations.ts'
import {savePlan} from '../payments/membershipPlans.ts'
import {productOfGroup} from '../payments/paymentRecords.ts'
import type {Plan} from '../payments/paymentRecords.ts'
import {linkAccount} from '../payments/payoutAccounts.ts'
import {
  saveConnectedAccount,
  toCapabilities,
  createPayoutDestination,
} from '../payments/provider/connect.ts'
import {
  confirmIntent,
  createCustomer,
  createIntent,
  createPaymentMethod,
} from '../payments/provider/provider.ts'
import {createGroup} from '../records/createGroup.ts'
import {joinGroup} from '../records/groupMembers.ts'
import {readRoles} from '../records/membership.ts'
import {recordVisit} from '../records/presence.ts'
import type {World} from '../World.ts'
import {groupPicturePaths} from './pictures/sampleImages.ts'
import type {Motif} from './pictures/sampleScenes.ts'
import {neighbour, samplePeople} from './samplePeople.ts'

const monthly = (amountInCents: number, currency: string): Plan['price'] => ({
  amountInCents,
  currency,
  interval: 'month',
  intervalCount: 1,
})

const byId = (plans: Plan[]) =>
  Object.fromEntries(
    plans.map(plan => [
      plan.id,
      {active: true, userVisible: true, ...plan, price: {id: `price_${plan.id}`, ...plan.price}},
    ]),
  )

/** One member for each membership status. `daysLeft` is the time until the period ends. */
const memberStatuses = [
  {daysLeft: 20, status: 'active'},
  {daysLeft: 12, status: 'canceled_user'},
  {daysLeft: -6, status: 'canceled_unpaid'},
  {daysLeft: 26, status: 'past_due'},
  {daysLeft: 4, status: 'past_due_unpaid'},
  // Exempt by a role that `addPaidMembers` assigns.
  {daysLeft: 15, status: 'active'},
  {daysLeft: 9, status: 'trialing'},
  {daysLeft: -3, status: 'trial_expired'},
]
const subscriptionStatuses: Record<string, string> = {
  active: 'active',
  canceled_unpaid: 'canceled',
  canceled_user: 'active',
  past_due: 'past_due',
  past_due_unpaid: 'unpaid',
}

/** Adds groups with required memberships, with and without a free trial, and with voluntary ones. */
export function addPaidGroups({database, storageOrigin: imageOrigin}: World) {
  const now = Date.now()
  const {leader, supporter} = samplePeople

  const openAccount = (
    groupId: string,
    country: string,
    capabilities = toCapabilities('active'),
  ) => {
    const id = `acct_${groupId}`
    const payout = createPayoutDestination('bank_account', {country, number: '000123456789'})
    saveConnectedAccount(database, {capabilities, country, id, payout})
    linkAccount(database, groupId, id)
  }

  const addGroup = ({
    foundedDaysAgo = 200,
    launchedDaysAgo,
    memberIds,
    motif,
    plans,
    profile,
    settings,
    ...group
  }: {
    foundedDaysAgo?: number
    groupId: string
    launchedDaysAgo: number
    memberIds: string[]
    motif: Motif
    name: string
    ownerId: string
    plans: Plan[]
    profile: Record<string, unknown>
    settings: Record<string, unknown>
  }) => {
    const {heroImageUrl, iconUrl} = groupPicturePaths(motif)
    createGroup(database, {
      ...group,
      createdAt: now - foundedDaysAgo * DAY,
      profile: {
        ...profile,
        heroImageUrl: imageOrigin + heroImageUrl,
        iconUrl: imageOrigin + iconUrl,
        membershipLaunchedAt: now - launchedDaysAgo * DAY,
      },
    })
    for (const [index, userId] of memberIds.entries()) {
      joinGroup(database, group.groupId, userId, {
        skipsOnboarding: true,
        joinedAt: now - (foundedDaysAgo - 50 - 8 * index) * DAY,
      })
      // Inactive members are hidden from the member list.
      recordVisit(database, group.groupId, userId, now - DAY)
    }
    openAccount(group.groupId, String(profile.countryCode))
    const [adminRole] = readRoles(database, group.groupId)
    database.write({
      // Leaders don't pay.
      [`communityRoles/${group.groupId}/${adminRole?.id}/benefits/paidMembershipExempt`]: true,
      [`stripe/subscriptions/groupSettings/${group.groupId}`]: {
        ...settings,
        active: true,
        membershipPlans: byId(plans),
        status: 'launched',
      },
    })
  }

  const subscribe = (
    groupId: string,
    planId: string,
    userId: string,
    {daysLeft, status}: (typeof memberStatuses)[number],
  ) => {
    const end = now + daysLeft * DAY
    const period = {
      currentPeriodEndTimestamp: end,
      currentPeriodStartTimestamp: end - 30 * DAY,
      priceId: planId,
    }
    const subscriptionStatus = subscriptionStatuses[status]
    const id = `sub_${groupId}_${userId}`
    const subscription = subscriptionStatus && {
      ...period,
      cancelAtPeriodEnd: status.startsWith('canceled'),
      id,
      productId: productOfGroup(groupId),
      source: 'user',
      status: subscriptionStatus,
    }
    database.write({
      [`stripe/subscriptions/byGroup/${groupId}/${userId}`]: subscription,
      [`stripe/subscriptions/byUser/${userId}/${id}`]: subscription,
      [`stripe/subscriptions/membershipStatus/${groupId}/${userId}`]: {
        ...period,
        status,
        timestampLastUpdate: now - 10 * DAY,
      },
    })
  }

  addGroup({
    groupId: 'sample-climbers',
    launchedDaysAgo: 100,
    memberIds: [11, 15, 19, 28].map(neighbour),
    motif: 'climbing',
    name: 'Northwall Climbing Club',
    ownerId: neighbour(25),
    plans: [
      {
        description: 'The hall on weekday evenings, ropes and chalk included.',
        id: 'climbers-monthly',
        name: 'Evening climber',
        price: monthly(2400, 'chf'),
        primary: true,
      },
      {
        description: 'All hours, guests on Sundays, and a locker.',
        firstIntervalAdjustment: {amountInCents: 1500},
        id: 'climbers-all-hours',
        name: 'All hours',
        price: monthly(3950, 'chf'),
      },
      {
        description: 'A year of evenings for the price of ten months.',
        id: 'climbers-yearly',
        name: 'Evening climber, a year',
        price: {amountInCents: 24000, currency: 'chf', interval: 'year', intervalCount: 1},
      },
    ],
    profile: {
      countryCode: 'CH',
      description:
        'Wir mieten das alte Kornhaus in Zürich und schrauben jeden Monat neue Routen. We speak English too: beginners get a partner who knows the knots.',
      locationName: 'Kornhausbrücke 3, 8005 Zürich',
      presentmentCurrency: 'chf',
      timezone: 'Europe/Zurich',
    },
    settings: {freeTrialNumDays: 0, membershipType: 'required'},
  })
  for (const index of [11, 15, 19, 28]) {
    subscribe('sample-climbers', 'climbers-monthly', neighbour(index), {
      daysLeft: index,
      status: 'active',
    })
  }

  const singers = memberStatuses.map((_, index) => neighbour(index + 3))
  addGroup({
    foundedDaysAgo: 470,
    groupId: 'sample-choir',
    launchedDaysAgo: 440,
    memberIds: [supporter.userId, ...singers],
    motif: 'choir',
    name: 'Lantern Street Choir',
    ownerId: leader.userId,
    plans: [
      {
        description: 'Rehearsals on Mondays, and the sheet music is yours to keep.',
        id: 'choir-singer',
        name: 'Singer',
        price: monthly(1200, 'usd'),
        primary: true,
      },
      {
        description: 'The same, with an hour of voice training a month.',
        id: 'choir-soloist',
        name: 'Soloist',
        price: monthly(3050, 'usd'),
      },
      {
        description: 'For those who can’t pay the full fee. Write to us, we don’t ask for papers.',
        id: 'choir-reduced',
        name: 'Reduced fee',
        price: monthly(400, 'usd'),
        requiresApproval: true,
      },
      {
        description: 'Whoever sang with us when we were eight.',
        id: 'choir-founder',
        name: 'Founder',
        price: monthly(600, 'usd'),
        userVisible: false,
      },
    ],
    profile: {
      countryCode: 'US',
      description:
        'Forty voices, no auditions. Come to two Mondays before you decide whether this is for you.',
      locationName: 'Lantern Street Chapel',
      presentmentCurrency: 'usd',
      timezone: 'America/New_York',
    },
    settings: {freeTrialNumDays: 14, membershipType: 'required'},
  })
  for (const [index, standing] of memberStatuses.entries()) {
    subscribe('sample-choir', 'choir-singer', neighbour(index + 3), standing)
  }
  subscribe('sample-choir', 'choir-singer', supporter.userId, {daysLeft: 17, status: 'active'})

  addGroup({
    groupId: 'sample-tea',
    launchedDaysAgo: 90,
    memberIds: [supporter.userId, ...[18, 24, 28, 32].map(neighbour)],
    motif: 'tea',
    name: '月見茶会',
    ownerId: neighbour(16),
    plans: [
      {
        description: '毎月のお菓子とお茶を一緒に支えてください。',
        id: 'tea-friend',
        name: 'お茶仲間',
        price: monthly(1500, 'jpy'),
        primary: true,
      },
      {
        description: '季節の茶会にお連れの方を一人ご招待できます。',
        id: 'tea-patron',
        name: '茶会の後援',
        price: monthly(5000, 'jpy'),
      },
    ],
    profile: {
      countryCode: 'JP',
      description:
        '満月の夜に集まって、お茶を点てて、静かに話す会です。道具はすべてこちらで用意します。',
      locationName: '橋のたもとの茶室',
      presentmentCurrency: 'jpy',
      timezone: 'Asia/Tokyo',
    },
    settings: {
      freeTrialNumDays: 0,
      leaderMessage: {
        authorId: neighbour(16),
        body: '茶会はずっと無料です。続けていくために、お茶とお菓子の代金を支えてくださる方を探しています。',
      },
      membershipType: 'supporting',
    },
  })
  subscribe('sample-tea', 'tea-friend', neighbour(18), {daysLeft: 8, status: 'active'})

  // Paid membership isn't launched yet, and the provider needs more information for payouts.
  const garden = 'sample-garden'
  openAccount(garden, 'US', {cardPayments: 'active', transfers: 'inactive'})
  database.write({[`communityProfiles/${garden}/presentmentCurrency`]: 'usd'})
  savePlan(database, garden, {
    active: true,
    description: 'A bed of your own, water and compost included.',
    id: 'garden-bed',
    name: 'Gardener',
    price: {id: 'price_garden-bed', ...monthly(1000, 'usd')},
    userVisible: true,
  })

  const customerId = createCustomer(database, supporter.userId)
  const card = createPaymentMethod(database, {
    behaviour: 'accepted',
    brand: 'visa',
    country: 'US',
    expiresMonth: 8,
    expiresYear: new Date().getFullYear() + 4,
    last4: '4242',
  })
  database.write({
    [`stripe/users/${supporter.userId}`]: {customerId, id: supporter.userId, testMode: true},
  })
  const setup = createIntent(database, {customerId})
  confirmIntent(database, setup, {paymentMethodId: card.id})

  const paidOn = now - 13 * DAY
  const payment = {
    amountInCents: 1200,
    communityId: 'sample-choir',
    communityName: 'Lantern Street Choir',
    currency: 'usd',
    id: 'sample-choir-payment',
    payerUserId: supporter.userId,
    timestampPayment: paidOn,
    type: 'groupMembership',
  }
  database.write({
    [`stripe/communityPayments/${payment.communityId}/${payment.id}`]: payment,
    [`stripe/userPayments/${supporter.userId}/${payment.id}`]: payment,
  })
}
