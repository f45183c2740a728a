import {DAY, HOUR, MINUTE} from '../durations.ts'
import {planAnswer} from '../events/answerEvent.ts'
import {readEvent} from '../events/eventRecords.ts'
import type {Attendance, EventRecord, Guest} from '../events/eventRecords.ts'
import {findTimestampAt} from '../events/localTime.ts'
import {attendeeFields, saveEvent} from '../events/saveEvent.ts'
import {reserveParty} from '../payments/events/reserveParty.ts'
import {
  confirmIntent,
  createCustomer,
  createPaymentMethod,
  readIntent,
} from '../payments/provider/provider.ts'
import type {World} from '../World.ts'
import type {EventMotif} from './pictures/eventScenes.ts'
import {eventPicturePath} from './pictures/sampleImages.ts'
import {neighbour, neighbours, samplePeople} from './samplePeople.ts'
import {pickPlace} from './samplePlaces.ts'

const harbour = 'America/New_York'
const tokyo = 'Asia/Tokyo'

const packingList = `What to bring:
• Boots 🥾 – the slipway is slippery
• Gloves (we have S to XL)
• A cup. Coffee is on us ☕️

Meeting point ➡️https://maps.example/?q=40.7,-74.0&z=17#pier
Late? Call Maya: (202) 555-0101`

/** As copied from a video service. */
const meetingInvitation = `Harbour Runners is inviting you to a scheduled meeting.

Topic: Routes for spring
Join: https://meet.example/j/98765432101?pwd=aXJ0cGlraWRz.1&from=addon#success

Meeting ID: 987 6543 2101
Passcode: 482913
One tap mobile: +16465550199,,98765432101#`

/** As pasted from Word. */
const raceNotes = `“Every dollar above the cost of the medals goes to the lifeboat crew.”

·\u00a0\u00a0\u00a0\u00a0\u00a0\u00a0\u00a0Bibs: the evening before, 5–8\u00a0pm, Quay Street 12, 2nd floor
·\u00a0\u00a0\u00a0\u00a0\u00a0\u00a0\u00a0Bags: until 8:45\u00a0am
·\u00a0\u00a0\u00a0\u00a0\u00a0\u00a0\u00a0Shirt: $\u200925, pay on the day


Map: www.example.com/race/map.pdf, results: https://results.example/2027/harbour-half?sort=time&class=all#top.`

const picnicNotes = `【持ち物】
・お弁当、飲み物
・レジャーシート（あれば）

参加費：無料　雨天の場合は、当日8時までにこのページでお知らせします。
地図はこちら→https://example.jp/公園/南口?日=日曜#集合場所

Bring something to share! Allergies: please tell us 🙏`

/** Adds past, current and future events. */
export function addSampleEvents({database, storageOrigin}: World) {
  const now = Date.now()
  const {leader, member, visitor} = samplePeople
  const picture = (motif: EventMotif) => storageOrigin + eventPicturePath(motif)

  const add = (
    eventId: string,
    hostId: string,
    {hours, ...event}: EventRecord & {hours?: number},
  ) =>
    saveEvent(database, eventId, {
      createdAt: now - 20 * DAY,
      hostUserIds: {[hostId]: true},
      isVisibleToPublic: true,
      ownerId: hostId,
      requiresCommunitySignUp: true,
      source: 'app',
      timestampEnd: hours && (event.timestamp ?? 0) + hours * HOUR,
      timezone: harbour,
      ...event,
    })

  /** Adds RSVPs a minute apart, ten days ago. */
  const answer = (eventId: string, userIds: readonly string[], fields: Attendance = {}) => {
    const answerCount = Object.keys(
      database.read<object>(`eventAttendance/v2/${eventId}`) ?? {},
    ).length
    const answers = userIds.map((userId, index) => {
      const since = now - 10 * DAY + (answerCount + index) * MINUTE
      const answered: Attendance = {
        ...attendeeFields(database, userId),
        going: 'yes',
        lastUpdatedAt: since,
        registrationTypeId: 'going',
        timestampLastModified: since,
        ...fields,
      }
      return [`eventAttendance/v2/${eventId}/${userId}`, answered]
    })
    database.write(Object.fromEntries(answers))
  }
  /** Registers users for a ticket with a price, with a card each. */
  const buy = (
    eventId: string,
    userIds: readonly string[],
    registrationTypeId: string,
    partyGuests: Record<string, Guest> = {},
  ) => {
    for (const userId of userIds) {
      const event = {...readEvent(database, eventId), eventId}
      const request = {going: 'yes', guests: partyGuests, registrationTypeId, userId} as const
      const person = {claims: {}, email: '', isAnonymous: false, phoneNumber: '', userId}
      const plan = planAnswer(database, event, request, person)
      if (typeof plan === 'string') throw new Error(`${userId} can’t register: ${plan}`)
      const customerId = createCustomer(database, userId)
      database.write({[`stripe/users/${userId}`]: {customerId, id: userId, testMode: true}})
      const {id: cardId} = createPaymentMethod(database, {
        behaviour: 'accepted',
        brand: 'visa',
        country: 'US',
        expiresMonth: 12,
        expiresYear: new Date().getFullYear() + 3,
        last4: '4242',
      })
      const reserved = reserveParty(database, event, plan, {cardId, customerId, userId})
      const intent = 'intentId' in reserved ? readIntent(database, reserved.intentId) : null
      if (intent) confirmIntent(database, intent, {offSession: true, paymentMethodId: cardId})
    }
  }
  const guests = (...names: string[]): Record<string, Guest> =>
    Object.fromEntries(
      names.map((fullName, index) => [`guest-${index + 1}`, {fullName, order: index + 1}]),
    )

  const runners = {communityId: 'sample-runners', locationData: pickPlace('old-ferry-pier')}

  // Enough past events for more than one page.
  for (let week = 1; week <= 54; week += 1) {
    const eventId = `sample-long-run-${String(week).padStart(2, '0')}`
    const timestamp = findTimestampAt(-7 * week + 1, '08:00', harbour)
    add(eventId, leader.userId, {
      ...runners,
      createdAt: timestamp - 6 * DAY,
      hours: 2,
      image: picture(week % 3 === 0 ? 'coffee' : 'pier'),
      name: week % 3 === 0 ? 'Long Run and Second Breakfast' : 'Sunrise Long Run',
      timestamp,
    })
    const regulars = week % 2 === 0 ? [member.userId] : []
    answer(eventId, [...regulars, ...neighbours(1 + (week % 20), 8)], {checkedIn: true})
  }

  add('sample-now', leader.userId, {
    ...runners,
    hours: 2.5,
    image: picture('cleanup'),
    name: 'Harbour Clean-up Morning',
    location: 'Gate B, behind the ticket office',
    notes: packingList,
    timestamp: now - 40 * MINUTE,
  })
  answer('sample-now', [member.userId, ...neighbours(3, 9)])

  add('sample-weekly', leader.userId, {
    ...runners,
    canRegisterNotGoing: true,
    createdAt: now - 2 * DAY,
    hours: 1,
    image: picture('pier'),
    name: 'Old Pier Run',
    location: 'Look for the yellow flag 🚩',
    notes:
      'Three paces: 5:30, 6:00 and 6:45 a kilometre. Lights on, please 🔦\n\nThis week’s route:\nhttps://routes.example/#/map/40.70,-74.01/lighthouse?pace=6:00',
    recurrenceInterval: 1,
    recurrenceUnits: 'weeks',
    timestamp: findTimestampAt(2, '06:30', harbour),
  })
  answer('sample-weekly', neighbours(1, 11))
  answer('sample-weekly', neighbours(14, 3), {going: 'maybe', registrationTypeId: 'interested'})

  add('sample-full', 'sample-neighbour-21', {
    ...runners,
    attendanceCapacity: 8,
    hours: 1.5,
    image: picture('track'),
    location: 'Eastside Track',
    locationData: undefined,
    name: 'Track Session with Samuel',
    notes: '8 × 400 m. The track is small, so eight of us at most, children included.',
    timestamp: findTimestampAt(4, '18:30', harbour),
  })
  answer('sample-full', [neighbour(2)], {guests: guests('Dele (6)')})
  answer('sample-full', neighbours(5, 6))
  answer('sample-full', [neighbour(13), neighbour(16)])

  add('sample-private', leader.userId, {
    ...runners,
    hours: 2,
    isVisibleToPublic: false,
    location: 'Online: https://meet.example/j/98765432101?pwd=aXJ0cGlraWRz.1&from=addon#success',
    locationData: undefined,
    name: 'Route Captains’ Planning Night',
    notes: meetingInvitation,
    roleIds: {'sample-captains': true},
    timestamp: findTimestampAt(6, '19:00', harbour),
  })
  answer('sample-private', [neighbour(11)])

  add('sample-yoga', neighbour(14), {
    ...runners,
    billingCutoffHours: -1,
    createdAt: now - 3 * HOUR,
    currency: 'usd',
    hours: 1,
    image: picture('yoga'),
    name: 'Sunrise Yoga for Stiff Runners',
    registrationTypes: {
      'sample-mat': {currency: 'usd', name: 'Place with a mat', order: 1, priceInCents: 1200},
      'sample-trial': {cap: 2, description: 'Once per person', name: 'Free trial', order: 2},
    },
    video: 'https://meet.example/j/98765432101?pwd=aXJ0cGlraWRz.1&from=addon#success',
    timestamp: findTimestampAt(9, '07:00', harbour),
  })
  buy('sample-yoga', [neighbour(17)], 'sample-mat')

  add('sample-canceled', leader.userId, {
    ...runners,
    canceled: true,
    hours: 2,
    image: picture('lantern'),
    name: '[CANCELED] Headlamp Run to the Lighthouse',
    timestamp: findTimestampAt(11, '22:30', harbour),
  })

  add('sample-race', leader.userId, {
    ...runners,
    absorbFees: false,
    attendeeQuestions: 'Which shirt size should we order for you?',
    currency: 'usd',
    hours: 5,
    image: picture('race'),
    location: 'Start: Harbour Square. Finish: the pier',
    name: 'Harbour Half Marathon for the Lifeboats',
    notes: raceNotes,
    registrationTypes: {
      'sample-half': {
        currency: 'usd',
        description: '21.1 kilometres along the water',
        guestSettings: {max: 2, priceInCents: 1500},
        name: 'Half marathon',
        order: 1,
        priceInCents: 3500,
      },
      'sample-relay': {
        cap: 4,
        currency: 'usd',
        description: 'Four runners, one baton',
        name: 'Relay',
        order: 2,
        priceInCents: 2000,
      },
      'sample-volunteer': {description: 'Water, bananas, cheering', name: 'Volunteer', order: 3},
    },
    timestamp: findTimestampAt(38, '09:00', harbour),
  })
  buy('sample-race', neighbours(20, 3), 'sample-relay')
  answer('sample-race', neighbours(24, 4), {registrationTypeId: 'sample-volunteer'})

  add('sample-draft', leader.userId, {
    ...runners,
    hours: 3,
    image: picture('coffee'),
    isDraft: true,
    locationData: undefined,
    name: 'Anniversary Breakfast',
    timestamp: findTimestampAt(24, '09:30', harbour),
  })

  add('sample-collab', neighbour(5), {
    collaborators: {'sample-runners': {createdBy: neighbour(5), status: 'invited'}},
    communityId: 'sample-garden',
    hours: 3,
    image: picture('planting'),
    location: 'Side entrance, ring twice',
    locationData: pickPlace('mill-lane-14'),
    name: 'Run to the Garden, Plant a Tree',
    timestamp: findTimestampAt(17, '10:00', harbour),
  })
  answer('sample-collab', neighbours(6, 5))

  add('sample-tokyo', neighbour(16), {
    communityId: 'sample-exchange',
    hours: 3,
    image: picture('picnic'),
    location: '中央広場の大きな桜の木の下（雨天時は2階 第3会議室）',
    locationData: pickPlace('sakurazaka-park', 'japanese'),
    name: 'お花見ことば交換ピクニック Hanami & Language Exchange',
    notes: picnicNotes,
    timestamp: findTimestampAt(13, '12:00', tokyo),
    timezone: tokyo,
  })
  answer('sample-tokyo', [member.userId, ...neighbours(23, 6)])

  add('sample-personal', member.userId, {
    communityId: '',
    createdAt: now - DAY,
    image: picture('games'),
    name: 'Board Games and Curry 🍛🎲',
    notes: 'At my place. I’ll send the address to everyone who comes.',
    requiresCommunitySignUp: false,
    timestamp: findTimestampAt(5, '19:30', harbour),
  })
  answer('sample-personal', [neighbour(19)])
  answer('sample-personal', [leader.userId, visitor.userId], {
    going: 'invited',
    registrationTypeId: undefined,
  })

  // Three days, a deposit, children's prices and a waitlist.
  add('sample-weekend', leader.userId, {
    absorbFees: false,
    attendanceCapacity: 4,
    attendeeQuestions: 'Allergies? Ages of the children?',
    communityId: 'sample-choir',
    currency: 'usd',
    hours: 46,
    image: picture('lantern'),
    location: 'House 3, key box at the door',
    locationData: pickPlace('lighthouse-point'),
    name: 'Choir Weekend by the Sea',
    notes:
      'Three days, full board.\n\n• Deposit now: $60\n• Rest on arrival: $145, cash or card\n• Children under 12: deposit $20',
    registrationTypes: {
      'sample-deposit': {
        currency: 'usd',
        description: 'The rest is due on arrival.',
        guestSettings: {max: 3, priceInCents: 2000},
        name: 'Deposit, shared room',
        order: 1,
        priceInCents: 6000,
      },
    },
    timestamp: findTimestampAt(30, '17:00', harbour),
  })
  buy('sample-weekend', [neighbour(3)], 'sample-deposit', guests('Mateo (4)', 'Lucía, 9'))
  buy('sample-weekend', [4, 8, 9].map(neighbour), 'sample-deposit')

  // Past midnight, in yen.
  add('sample-moon', neighbour(16), {
    communityId: 'sample-tea',
    currency: 'jpy',
    hours: 4.5,
    image: picture('lantern'),
    location: '離れの茶室（裏門からお入りください）',
    locationData: pickPlace('tsukimi-bridge', 'japanese'),
    name: '満月の夜の茶会',
    notes:
      '会費：3,000円（お菓子・お抹茶付き）\n終電に間に合わない方は、早めにお帰りいただけます。',
    registrationTypes: {
      'sample-seat': {currency: 'jpy', name: '一般', order: 1, priceInCents: 3000},
      'sample-student': {currency: 'jpy', name: '学生', order: 2, priceInCents: 1500},
    },
    timestamp: findTimestampAt(8, '21:00', tokyo),
    timezone: tokyo,
  })
  buy('sample-moon', [neighbour(18)], 'sample-seat')

  add('sample-alps', neighbour(25), {
    communityId: 'sample-climbers',
    currency: 'chf',
    hours: 56,
    image: picture('race'),
    location: 'Gleis 7, hinterer Zugteil',
    name: '3 Tage Klettern im Tessin / Climbing in Ticino',
    notes:
      'Depot CHF 150.–, Rest (CHF 240.–) vor Ort.\nSeil 60 m, Helm, Halbtax!\n→ https://bahn.example/ab/Zürich-HB?nach=Ponte%20Brolla&klasse=2',
    registrationTypes: {
      'sample-depot': {currency: 'chf', name: 'Depot', order: 1, priceInCents: 15000},
    },
    timestamp: findTimestampAt(20, '09:09', 'Europe/Zurich'),
    timezone: 'Europe/Zurich',
  })
  buy('sample-alps', [neighbour(11)], 'sample-depot')
}
