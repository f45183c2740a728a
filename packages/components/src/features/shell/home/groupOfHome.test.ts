import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {UserSettingsReducer} from '@/model/auth/settings/userSettingsSlice'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {CommunitiesReducer} from '@/model/groups/communitiesSlice'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {createGroupRestorer} from './groupOfHome'

it('activates the group of a reopened Home, unless the user has left the group', () => {
  const store = configureStore({
    reducer: combineReducers({communities: CommunitiesReducer, userSettings: UserSettingsReducer}),
  })
  const restoreGroup = createGroupRestorer(store)
  const open = (key: string) => {
    restoreGroup({index: 0, routes: [{key, name: 'Home'}]})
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
