import type {UnknownAction} from '@reduxjs/toolkit'
import {SignedInAction, SigningOutAction, UpdateInitialUserInfo} from '@/model/auth/authActions'
import {AuthReducer} from '@/model/auth/authSlice'
import {
  SignInWithEmailLinkOpened,
  SignInWithEmailStarted,
} from '@/model/auth/emailVerification/emailVerificationActions'
import {EmailVerificationReducer} from '@/model/auth/emailVerification/emailVerificationSlice'
import {GetBestUserProfilePhotoUrl, HasProfilePhoto} from '@/model/auth/profiles/userProfilePhotos'
import {UserProfileChanged, UserProfileDeleted} from '@/model/auth/profiles/userProfilesActions'
import {selectAllUserProfiles_Sorted} from '@/model/auth/profiles/userProfilesSelectors'
import {UserProfilesReducer} from '@/model/auth/profiles/userProfilesSlice'
import {NetworkChanged, UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {
  selectActiveUserFullName,
  selectActiveUserProfilePhotoUri,
  selectLastActiveCommunityId,
} from '@/model/auth/settings/userSettingsSelectors'
import {UserSettingsReducer} from '@/model/auth/settings/userSettingsSlice'
import {SurveyReducer} from '@/model/auth/surveysSlice'
import {OneEventAttendanceUpdated} from '@/model/events/eventsActions'
import {CommunityMembersLoaded, UserJoinedCommunity} from '@/model/groups/groupsActions'
import {AppColdStart} from '@/model/store/appActions'
import {selectSignInWithEmailLink} from './emailVerification/emailVerificationSelectors'

const after = <State>(
  reducer: (state: State | undefined, action: UnknownAction) => State,
  ...actions: UnknownAction[]
) => actions.reduce<State>(reducer, reducer(undefined, {type: 'first'}))

describe('UserSettingsReducer', () => {
  const record = {
    avatar: 'avatar.jpg',
    communities: {run: true, sing: true},
    communityLastActivity: {run: 5, sing: 9},
    fullName: 'Dr. Ada King Byron',
    profilePhotos: {a: {order: 2, url: 'a.jpg'}},
    prospectiveCommunities: {cook: true, run: true},
  }

  it('stores names, groups and the photo', () => {
    const userSettings = after(UserSettingsReducer, UserSettingsChanged(record))
    expect(userSettings).toMatchObject({
      FIELD_COMMUNITY_IDS: ['run', 'sing'],
      FIELD_PROSPECTIVE_COMMUNITY_IDS: ['cook'],
      userSettingsFetched: true,
    })
    expect(selectActiveUserFullName({userSettings})).toBe('Ada King Byron')
    expect(selectActiveUserProfilePhotoUri({userSettings})).toBe('avatar.jpg')
    expect(selectLastActiveCommunityId({userSettings})).toBe('sing')
  })

  it('keeps the references of unchanged values', () => {
    const before = after(UserSettingsReducer, UserSettingsChanged(record))
    const changed = {...structuredClone(record), bio: 'Runs'}
    const next = UserSettingsReducer(before, UserSettingsChanged(changed))
    expect(next.FIELD_USER_BIO).toBe('Runs')
    expect(next.FIELD_COMMUNITY_IDS).toBe(before.FIELD_COMMUNITY_IDS)
  })

  it('requires onboarding for a new group, but not for a known one', () => {
    const join = (communityId: string) =>
      UserJoinedCommunity({communityId, member: {}, userId: 'me'})
    const state = after(UserSettingsReducer, UserSettingsChanged(record), join('run'), join('cook'))
    expect(state.groupSettings).toEqual({cook: {onboardingRequired: true}})
  })

  it('removes networks that the user has left', () => {
    const network = NetworkChanged({network: {visibleName: 'City'}, networkId: 'city'})
    const state = after(UserSettingsReducer, UserSettingsChanged({networks: {city: true}}), network)
    expect(state.FIELD_NETWORKS).toEqual({city: {networkId: 'city', visibleName: 'City'}})
    expect(UserSettingsReducer(state, UserSettingsChanged({})).FIELD_NETWORKS).toEqual({})
  })
})

describe('UserProfilesReducer', () => {
  const profile = (userId: string, fullName: string) =>
    UserProfileChanged({profile: {fullName}, userId})

  it('completes profiles from group and event records without overwriting them', () => {
    const state = after(
      UserProfilesReducer,
      profile('ann', 'Ann'),
      CommunityMembersLoaded({
        communityId: 'run',
        members: {
          ann: {fullName: 'Annie', profilePhotoUrl: 'ann.jpg'},
          bob: {fullName: 'Bob'},
        },
      }),
      OneEventAttendanceUpdated({eventAttendance: null, eventId: 'e', userId: 'cy'}),
    )
    expect(state).toMatchObject({
      FIELD_USER_PROFILES: {
        ann: {fullName: 'Ann', id: 'ann', profilePictureUrl: 'ann.jpg'},
        bob: {fullName: 'Bob'},
        cy: {},
      },
      userProfilesLoaded: {ann: true},
    })
  })

  it('doesn’t restore a deleted profile from an event record without a name', () => {
    const eventAttendance = {fullName: '', hosting: true}
    const state = after(
      UserProfilesReducer,
      UserProfileDeleted('cy'),
      OneEventAttendanceUpdated({eventAttendance, eventId: 'e', userId: 'cy'}),
    )
    expect(state.FIELD_USER_PROFILES).toEqual({})
  })

  it('keeps the state if a profile is unchanged after a restart', () => {
    const state = after(UserProfilesReducer, profile('ann', 'Ann'), AppColdStart())
    expect(UserProfilesReducer(state, profile('ann', 'Ann'))).toBe(state)
  })

  it('sorts profiles regardless of accents and capitals', () => {
    const userProfiles = after(
      UserProfilesReducer,
      ...['Zoe', 'émile', 'Eve', 'Ada'].map(name => profile(name, name)),
    )
    const names = selectAllUserProfiles_Sorted({userProfiles}).map(({fullName}) => fullName)
    expect(names).toEqual(['Ada', 'émile', 'Eve', 'Zoe'])
  })

  it.each([
    ['a small size', 40, 'low'],
    ['a medium size that has no version of its own', 100, 'high'],
    ['a large size', 200, 'high'],
  ])('selects the photo for %s', (_, size, url) => {
    const main = {
      order: 1,
      profilePictureHighRes: {url: 'high'},
      profilePictureLowRes: {url: 'low'},
    }
    const person = {profilePhotos: {a: {order: 2}, b: main}, profilePictureUrl: 'plain'}
    expect(GetBestUserProfilePhotoUrl(person, size)).toBe(url)
    expect(HasProfilePhoto(person)).toBe(true)
  })
})

it('schedules the survey within 90 days, once per sign-in', () => {
  const day = 24 * 60 * 60 * 1000
  const state = after(SurveyReducer, SignedInAction('me'))
  const days = (state.FIELD_NPS_SCHEDULED_TIMESTAMP - Date.now()) / day
  expect(days).toBeGreaterThan(-0.1)
  expect(days).toBeLessThan(90.1)
  expect(SurveyReducer(state, SignedInAction('me'))).toBe(state)
  expect(SurveyReducer(state, SigningOutAction()).FIELD_NPS_SCHEDULED_TIMESTAMP).toBe(0)
})

it('doesn’t persist the sign-in link', () => {
  const link = 'https://zorvi.example/?oobCode=secret'
  const actions = [
    SignInWithEmailStarted({email: 'ann@zorvi.example', fullName: '', secret: 'attempt'}),
    SignInWithEmailLinkOpened(link),
  ]
  expect(selectSignInWithEmailLink({auth: after(AuthReducer, ...actions)})).toBe(link)
  expect(JSON.stringify(after(EmailVerificationReducer, ...actions))).not.toContain(link)
})

it('doesn’t use the email address from a link as the signed-in user’s address', () => {
  const email = 'planted@zorvi.example'
  const state = after(AuthReducer, UpdateInitialUserInfo({email}), SignedInAction('me'))
  expect(JSON.stringify(state)).not.toContain(email)
})
