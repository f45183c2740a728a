import {configureStore} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {FirebaseJoinConversation, FirebaseLeaveConversation} from '@/model/chat/participation'
import {startTranslations} from '@/translations/startTranslations'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {NewMemberOnboardingContext} from './NewMemberOnboardingContext'
import {OnboardingNavContainer} from './OnboardingNavContainer'
import {TopicsSelectionScreen} from './TopicsSelectionScreen'

jest.mock('@/model/chat/participation')
jest.mock('./OnboardingNavContainer', () => ({
  OnboardingNavContainer: jest.fn(({children}) => children),
}))

const data = {
  communityTopics: [{name: 'General', threadId: 't1', threadSubType: 'general'}],
  isLoading: false,
  showBackgroundStep: false,
  showDownloadAppScreen: false,
  showFindYourFriendsStep: false,
  showPrivateInfoStep: false,
  showProfileStep: false,
  userHasCompletedPrivateInfo: true,
}
const pressContinue = () =>
  act(async () => jest.mocked(OnboardingNavContainer).mock.lastCall?.[0].onNext?.())

it('leaves a topic that the user deselects after going back', async () => {
  startTranslations()
  const state = {
    auth: {activeUserId: 'u1'},
    communities: {FIELD_ACTIVE_COMMUNITY_ID: 'c1'},
    communityProfiles: {FIELD_COMMUNITY_PROFILES: {c1: {communityId: 'c1'}}},
  }
  await render(
    <Provider store={configureStore({reducer: () => state})}>
      <SnackbarDispatchContext value={jest.fn()}>
        <NewMemberOnboardingContext value={data}>
          <TopicsSelectionScreen />
        </NewMemberOnboardingContext>
      </SnackbarDispatchContext>
    </Provider>,
  )
  await pressContinue()
  expect(FirebaseJoinConversation).toHaveBeenCalledTimes(1)
  await fireEvent.press(screen.getByText('General'))
  await pressContinue()
  expect(FirebaseLeaveConversation).toHaveBeenCalledWith(expect.objectContaining({threadId: 't1'}))
})
