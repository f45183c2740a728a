import {configureStore, createAction, createReducer} from '@reduxjs/toolkit'
import {act, render, screen} from '@testing-library/react-native'
import {Profiler} from 'react'
import {Provider} from 'react-redux'
import type {UserProfileRecord} from '@/model/auth/profiles/userProfileRecord'
import {Avatar, type AvatarProps} from './Avatar'

const ProfileArrived = createAction<Record<string, UserProfileRecord>>('ProfileArrived')

const profile = (size: string): UserProfileRecord => ({
  profilePictureHighRes: {url: `https://photos.test/${size}/high`},
  profilePictureLowRes: {url: `https://photos.test/${size}/low`},
})

const createStore = () =>
  configureStore({
    reducer: {
      auth: () => ({activeUserId: 'me'}),
      userProfiles: createReducer(
        {
          FIELD_USER_PROFILES: {ann: profile('ann'), bob: {}, me: profile('me')},
          userProfilesLoaded: {gone: false},
        },
        builder =>
          builder.addCase(ProfileArrived, (state, {payload}) => {
            Object.assign(state.FIELD_USER_PROFILES, payload)
          }),
      ),
      userSettings: () => ({FIELD_USER_AVATAR_URI: 'https://photos.test/settings'}),
    },
  })

type Element = {children?: unknown; props?: {source?: {uri?: string}}; type?: string}

/** The rendered image: its URL, 'nobody' for the placeholder, or undefined while the profile loads. */
const shownPhoto = (element: unknown): string | undefined => {
  const {children, props, type} = (element ?? {}) as Element
  if (type === 'Image') return props?.source?.uri ?? 'nobody'
  return Array.isArray(children) ? children.map(shownPhoto).find(Boolean) : undefined
}

it.each<[string, AvatarProps, string | undefined]>([
  [
    "a given photo in preference to the user's own",
    {photoUrl: 'https://photos.test/given', userId: 'ann'},
    'given',
  ],
  [
    'a placeholder if the given photo is empty, even if a stored profile still has one',
    {photoUrl: '', userId: 'ann'},
    'nobody',
  ],
  [
    "the active user's newest photo if the given one is empty",
    {photoUrl: '', userId: 'me'},
    'settings',
  ],
  ['a small copy for a small size', {size: 40, userId: 'ann'}, 'ann/low'],
  ['a large copy for a large size', {size: 200, userId: 'ann'}, 'ann/high'],
  ["the active user's photo from their settings", {userId: 'me'}, 'settings'],
  ['a placeholder for a user without a photo', {userId: 'bob'}, 'nobody'],
  ['a placeholder without a user', {}, 'nobody'],
  ['a placeholder for a deleted account', {userId: 'gone'}, 'nobody'],
  ['a grey circle until the profile has loaded', {userId: 'new'}, undefined],
])('an avatar shows %s', async (_, props, expected) => {
  await render(
    <Provider store={createStore()}>
      <Avatar {...props} fetchUserProfile={false} />
    </Provider>,
  )
  expect(shownPhoto(screen.toJSON())?.replace('https://photos.test/', '')).toBe(expected)
})

it('re-renders only the rows whose photo changes', async () => {
  const store = createStore()
  const drawn: string[] = []
  await render(
    <Provider store={store}>
      {['ann', 'bob', 'me'].map(userId => (
        <Profiler id={userId} key={userId} onRender={id => drawn.push(id)}>
          <Avatar fetchUserProfile={false} userId={userId} />
        </Profiler>
      ))}
    </Provider>,
  )
  drawn.length = 0
  await act(async () => store.dispatch(ProfileArrived({ann: {bio: 'Hi'}, bob: profile('bob')})))
  expect(drawn).toEqual(['ann', 'bob'])
  drawn.length = 0
  await act(async () => store.dispatch(ProfileArrived({ann: {bio: 'Hello'}})))
  expect(drawn).toEqual([])
})
