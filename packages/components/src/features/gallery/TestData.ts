import {Hosts} from '@/config/settings'
import type {UserProfileRecord} from '@/model/auth/profiles/userProfileRecord'
import type {EventRecord} from '@/model/events/eventRecords'
import type {MarketplaceRecord} from '@/model/groups/networks/marketplaceRecords'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {samplePhoto} from '@/ui/gallery/samplePhoto'
import {NewPalette} from '@/ui/look/palette'

/*
 * All Redux stores share the same database listeners. These ids must not exist in the local back end, or
 * a story would take over a listener of the app.
 */

/** A group with a complete profile. */
export const COMMUNITY_ID_FULL = 'northside'
/** The group of the app's own team. */
export const COMMUNITY_ID_ZORVI_TEAM = 'zorvi'
/** A group that only has a name. */
export const COMMUNITY_ID_MINIMAL = 'c1'

export const MARKETPLACE_ZORVI_TEAM = Hosts.link
export const MARKETPLACE_CITY = 'new-york'
export const MARKETPLACE_SCHOOL = 'hudson.example'

const marketplace = (fields: MarketplaceRecord & {marketplaceId: string}): MarketplaceRecord => ({
  iconUri: '',
  vanityUri: fields.marketplaceId,
  ...fields,
})

export const TESTDATA_MARKETPLACES: Record<string, MarketplaceRecord> = {
  [MARKETPLACE_ZORVI_TEAM]: marketplace({
    category: 'private',
    demonym: 'Teammate',
    emailVerificationDomain: Hosts.link,
    iconEmoji: '🌱',
    location: 'New York, New York',
    logoBackgroundColor: NewPalette.grey[100],
    logoUri: samplePhoto(150),
    marketplaceId: MARKETPLACE_ZORVI_TEAM,
    nameAbbrev: 'Zorvi',
    nameFull: 'Zorvi',
  }),
  [MARKETPLACE_CITY]: marketplace({
    category: 'metro',
    iconEmoji: '🗽',
    location: 'New York, NY',
    marketplaceId: MARKETPLACE_CITY,
    nameAbbrev: 'NY',
    nameFull: 'New York',
    photoUriHighRes: samplePhoto(210),
    photoUriLowRes: samplePhoto(210),
  }),
  [MARKETPLACE_SCHOOL]: marketplace({
    category: 'school',
    demonym: 'Heron',
    emailVerificationDomain: MARKETPLACE_SCHOOL,
    iconEmoji: '🎓',
    location: 'Beacon, New York',
    logoBackgroundColor: '#20456e',
    logoUri: samplePhoto(30),
    marketplaceId: MARKETPLACE_SCHOOL,
    nameAbbrev: 'Hudson',
    nameFull: 'Hudson Valley University',
  }),
}

const description = `We walk every Saturday morning, whatever the weather. Routes are between five and nine miles long, and we keep to the pace of whoever is slowest that day.

Bring water, a sandwich and shoes that may get muddy. Dogs are welcome as long as they like other dogs. We often end the walk at a café.

New here? Say hello in the chat before your first walk: somebody will wait for you at the station and tell you all about the way, the people and the best cake.`

const idMap = (...ids: string[]) => Object.fromEntries(ids.map(id => [id, true]))

export const TESTDATA_COMMUNITY_PROFILES: Record<string, CommunityProfileRecord> = {
  [COMMUNITY_ID_FULL]: {
    ambassadorUserIds: idMap('u1', 'u2', 'u3', 'u4', 'u5', 'u6', 'u7', 'u8'),
    communityId: COMMUNITY_ID_FULL,
    communityName: 'North Side Walkers',
    description,
    freeTrialNumDays: 30,
    heroImageUrl: samplePhoto(120),
    leadUserIds: {u2: true},
    membershipPlans: {
      price1: {
        active: true,
        name: 'Standard',
        price: {amountInCents: 9999, currency: 'usd', interval: 'month'},
        userVisible: true,
      },
    },
  },
  [COMMUNITY_ID_ZORVI_TEAM]: {
    ambassadorUserIds: idMap('u1', 'u2', 'u3'),
    communityId: COMMUNITY_ID_ZORVI_TEAM,
    communityName: 'Zorvi Team',
    description: 'Where the makers of the app meet.',
    heroImageUrl: samplePhoto(260),
    leadUserIds: {u2: true},
    marketplaceId: MARKETPLACE_ZORVI_TEAM,
  },
  [COMMUNITY_ID_MINIMAL]: {communityId: COMMUNITY_ID_MINIMAL, communityName: 'Minimal club'},
}

const timestamp = new Date(2029, 0, 1).getTime()

export const TESTDATA_EVENTS: Record<string, EventRecord> = {
  e1: {
    attendanceCapacity: 3,
    eventId: 'e1',
    image: samplePhoto(40),
    name: 'Waitlist Event',
    timestamp,
  },
  e2: {
    attendanceCapacity: 1,
    eventId: 'e2',
    image: samplePhoto(320),
    name: 'Paid Event',
    priceInCents: 9900,
    timestamp,
  },
}

const names = [
  'Grace Okafor',
  'Tomás Herrera',
  'Mika Lindqvist',
  'Priya Raman',
  'Jonah Whitfield',
  'Léa Fontaine',
]

const sampleUser = (index: number): [id: string, profile: UserProfileRecord] => {
  const id = `u${index + 1}`
  const variant = index % names.length
  return [
    id,
    {
      bio: 'Sample bio',
      fullName: names[variant],
      goals: 'Sample goals',
      id,
      // One variant has no picture.
      ...(variant !== 3 && {profilePictureUrl: samplePhoto(60 * variant)}),
    },
  ]
}

const users = Object.fromEntries(Array.from({length: 12}, (_, index) => sampleUser(index)))

export const TESTDATA_USER_PROFILES: Record<string, UserProfileRecord> = {
  ...users,
  u0: {fullName: 'Brand New User'},
  u1: {
    ...users.u1,
    groups: idMap(COMMUNITY_ID_FULL, COMMUNITY_ID_ZORVI_TEAM, COMMUNITY_ID_MINIMAL),
  },
}

/** Sample data for the store of each story, merged over the initial state of the slices. */
export const TestData = {
  communities: {FIELD_COMMUNITIES: {[COMMUNITY_ID_FULL]: {}, [COMMUNITY_ID_MINIMAL]: {}}},
  communityProfiles: {FIELD_COMMUNITY_PROFILES: TESTDATA_COMMUNITY_PROFILES},
  events: {events: TESTDATA_EVENTS},
  marketplaces: {marketplaces: TESTDATA_MARKETPLACES},
  userProfiles: {FIELD_USER_PROFILES: TESTDATA_USER_PROFILES},
}
