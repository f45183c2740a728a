import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {UserSettingsReducer} from '@/model/auth/settings/userSettingsSlice'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {CommunitiesReducer} from '@/model/groups/communitiesSlice'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {followGroupOfHome} from './groupOfHome'

it('brings the group back with its home, unless the person has left it', () => {
  const store = configureStore({
    reducer: combineReducers({communities: CommunitiesReducer, userSettings: UserSettingsReducer}),
  })
  const follow = followGroupOfHome(store)
  const open = (key: string) => {
    follow({index: 0, routes: [{key, name: 'Home'}]})
    return selectActiveCommunityId(store.getState())
  }
  store.dispatch(UserSettingsChanged({communities: {run: true, sing: true}}))
  store.dispatch(ActiveCommunityChanged('run'))
  expect(open('first')).toBe('run')
  store.dispatch(ActiveCommunityChanged('sing'))
  expect(open('first')).toBe('sing')
  expect(open('second')).toBe('sing')
  expect(open('first')).toBe('run')
  expect(open('second')).toBe('sing')
  store.dispatch(UserSettingsChanged({communities: {sing: true}}))
  expect(open('first')).toBe('sing')
})
