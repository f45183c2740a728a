import {DAY, HOUR, MINUTE} from '../durations.ts'
import {findTimestampAt} from '../events/localTime.ts'
import type {Attendance, EventRecord, Guest} from '../events/eventRecords.ts'
import {attendeeFields, saveEvent} from '../events/saveEvent.ts'
import type {World} from '../World.ts'
import type {EventMotif} from './pictures/eventScenes.ts'
import {eventPicturePath} from './pictures/sampleImages.ts'
import {neighbour, neighbours, samplePeople} from './samplePeople.ts'

const harbour = 'America/New_York'
const tokyo = 'Asia/Tokyo'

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
  const guests = (...names: string[]): Record<string, Guest> =>
    Object.fromEntries(
      names.map((fullName, index) => [`guest-${index + 1}`, {fullName, order: index + 1}]),
    )

  const runners = {communityId: 'sample-runners', location: 'Old Ferry Pier'}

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
    notes: 'Gloves and bags are at the yellow flag. Boots help.',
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
    notes: 'Three paces: 5:30, 6:00 and 6:45 a kilometre. Lights on, please.',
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
    name: 'Track Session with Samuel',
    notes: '8 × 400 metres. The track is small, so eight of us at most.',
    timestamp: findTimestampAt(4, '18:30', harbour),
  })
  answer('sample-full', [neighbour(2)], {guests: guests('Dele Okafor')})
  answer('sample-full', neighbours(5, 6))
  answer('sample-full', [neighbour(13), neighbour(16)])

  add('sample-private', leader.userId, {
    ...runners,
    hours: 2,
    isVisibleToPublic: false,
    location: 'Lighthouse Café, upstairs',
    name: 'Route Captains’ Planning Night',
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
    },
    timestamp: findTimestampAt(9, '07:00', harbour),
  })
  answer('sample-yoga', [neighbour(7)], {registrationTypeId: 'sample-mat'})

  add('sample-canceled', leader.userId, {
    ...runners,
    canceled: true,
    hours: 2,
    image: picture('lantern'),
    name: '[CANCELED] Headlamp Run to the Lighthouse',
    timestamp: findTimestampAt(11, '20:00', harbour),
  })

  add('sample-race', leader.userId, {
    ...runners,
    absorbFees: false,
    attendeeQuestions: 'Which shirt size should we order for you?',
    currency: 'usd',
    hours: 5,
    image: picture('race'),
    location: 'Harbour Square',
    name: 'Harbour Half Marathon for the Lifeboats',
    notes: 'Every dollar above the cost of the medals goes to the lifeboat crew.',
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
  answer('sample-race', neighbours(20, 3), {registrationTypeId: 'sample-relay'})
  answer('sample-race', neighbours(24, 4), {registrationTypeId: 'sample-volunteer'})

  add('sample-draft', leader.userId, {
    ...runners,
    hours: 3,
    image: picture('coffee'),
    isDraft: true,
    name: 'Anniversary Breakfast',
    timestamp: findTimestampAt(24, '09:30', harbour),
  })

  add('sample-collab', neighbour(5), {
    collaborators: {'sample-runners': {createdBy: neighbour(5), status: 'invited'}},
    communityId: 'sample-garden',
    hours: 3,
    image: picture('planting'),
    location: 'Mill Lane 14',
    name: 'Run to the Garden, Plant a Tree',
    timestamp: findTimestampAt(17, '10:00', harbour),
  })
  answer('sample-collab', neighbours(6, 5))

  add('sample-tokyo', neighbour(16), {
    communityId: 'sample-exchange',
    hours: 3,
    image: picture('picnic'),
    location: '代々木公園 中央広場',
    name: 'お花見ことば交換ピクニック',
    notes: 'お弁当を持ってきてください。Bring something to share.',
    timestamp: findTimestampAt(13, '12:00', tokyo),
    timezone: tokyo,
  })
  answer('sample-tokyo', [member.userId, ...neighbours(23, 6)])

  add('sample-personal', member.userId, {
    communityId: '',
    createdAt: now - DAY,
    image: picture('games'),
    location: 'At Kenji’s',
    name: 'Board Games and Curry',
    requiresCommunitySignUp: false,
    timestamp: findTimestampAt(5, '19:30', harbour),
  })
  answer('sample-personal', [neighbour(19)])
  answer('sample-personal', [leader.userId, visitor.userId], {
    going: 'invited',
    registrationTypeId: undefined,
  })
}
