import {configureStore} from '@reduxjs/toolkit'
import {startTestBackEnd, until} from '@/model/data/testBackEnd'
import {AppColdStart} from '@/model/store/appActions'
import {listenForUserProfile} from './listenForUserProfile'
import {UserProfileChanged} from './userProfilesActions'
import {UserProfilesReducer} from './userProfilesSlice'

it('removes the stored profile of a deleted user, but not of a user who is signing up', async () => {
  const backEnd = await startTestBackEnd()
  const store = configureStore({
    reducer: {auth: () => ({activeUserId: 'me'}), userProfiles: UserProfilesReducer},
  })
  for (const userId of ['me', 'gone']) {
    const profile = {bio: 'Runs', fullName: 'Ann'}
    store.dispatch(UserProfileChanged({profile, userId}))
  }
  store.dispatch(AppColdStart())
  for (const userId of ['me', 'gone']) store.dispatch(listenForUserProfile(userId) as never)
  const known = () => store.getState().userProfiles
  await until(() => known().userProfilesLoaded.gone === false)
  expect(Object.keys(known().FIELD_USER_PROFILES)).toEqual(['me'])
  await backEnd.stop()
})
