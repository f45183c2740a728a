import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {UserSettingsReducer} from '@/model/auth/settings/userSettingsSlice'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {CommunitiesReducer} from '@/model/groups/communitiesSlice'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {createGroupRestorer} from './groupOfScreen'

const startApp = () => {
  const store = configureStore({
    reducer: combineReducers({communities: CommunitiesReducer, userSettings: UserSettingsReducer}),
  })
  const restoreGroup = createGroupRestorer(store)
  store.dispatch(UserSettingsChanged({communities: {run: true, sing: true}}))
  store.dispatch(ActiveCommunityChanged('run'))
  return {
    open: (...routes: {key: string; name: string}[]) => {
      const state = routes.reduceRight<object | undefined>(
        (inner, route) => ({index: 0, routes: [{...route, state: inner}]}),
        undefined,
      )
      restoreGroup(state as Parameters<typeof restoreGroup>[0])
      return selectActiveCommunityId(store.getState())
    },
    store,
  }
}

it('activates the group of a reopened Home, unless the user has left the group', () => {
  const {open: openScreen, store} = startApp()
  const open = (key: string) => openScreen({key, name: 'Home'})
  expect(open('first')).toBe('run')
  store.dispatch(ActiveCommunityChanged('sing'))
  expect(open('first')).toBe('sing')
  expect(open('second')).toBe('sing')
  expect(open('first')).toBe('run')
  expect(open('second')).toBe('sing')
  store.dispatch(UserSettingsChanged({communities: {sing: true}}))
  expect(open('first')).toBe('sing')
})

it("activates the settings' group when the user returns in “Discover” from an event of another group", () => {
  const {open, store} = startApp()
  const discover = {key: 'discover', name: 'DiscoveryStack'}
  const openPlans = () => open(discover, {key: 'plans', name: 'PaidMembershipSettingsScreen'})
  expect(openPlans()).toBe('run')
  store.dispatch(ActiveCommunityChanged('sing'))
  expect(open(discover, {key: 'event', name: 'EventScreen'})).toBe('sing')
  expect(openPlans()).toBe('run')
})
