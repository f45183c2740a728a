import {configureStore} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {rootReducer} from '@/model/root/rootReducer'
import {startTranslations} from '@/translations/startTranslations'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {MyGroupProfileScreen} from './MyGroupProfileScreen'

jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual<object>('@react-navigation/native'),
  useRoute: () => ({params: {communityId: 'c1'}}),
}))
jest.mock('@/features/groups/CommunityContextProvider', () => ({
  CommunityContextProvider: ({children}: {children: ReactNode}) => children,
}))
jest.mock('@/ui/forms/LeaveGuard', () => ({LeaveGuard: () => null}))
jest.mock('@/model/groups/useMaybeUpdateActiveCommunity', () => ({
  useMaybeUpdateActiveCommunity: () => false,
}))
jest.mock('@/model/members/icebreakerSelectors', () => {
  const questions = [{fieldId: 'q1', prompt: 'Why?'}]
  return {makeCommunityIcebreakerSpecSelector: () => () => questions}
})
type SaveButton = {onPress: () => void; visible: boolean}
const mockSaveButton = jest.fn((_props: SaveButton) => null)
jest.mock('@/ui/buttons/ConfirmButton', () => ({
  ConfirmButton: (props: SaveButton) => mockSaveButton(props),
}))
let mockAnswer: string | undefined = ''
const mockSave = jest.fn(async () => undefined)
jest.mock('./useGroupProfile', () => ({
  useSaveGroupProfile: () => mockSave,
  useStoredGroupProfile: () => (mockAnswer === undefined ? undefined : {'answer:q1': mockAnswer}),
}))

const metrics = {
  frame: {height: 844, width: 390, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

startTranslations()
const store = configureStore({reducer: rootReducer})
const page = () => (
  <SafeAreaProvider initialMetrics={metrics}>
    <Provider store={store}>
      <SnackbarDispatchContext value={jest.fn()}>
        <MyGroupProfileScreen />
      </SnackbarDispatchContext>
    </Provider>
  </SafeAreaProvider>
)

it('can be saved again after a lost response, although the answer is stored', async () => {
  const {rerender} = await render(page())
  await fireEvent.changeText(screen.getByLabelText('Why?'), 'The sea')
  const pressSave = () => act(async () => mockSaveButton.mock.lastCall?.[0].onPress())
  mockSave.mockRejectedValueOnce(new Error('lost'))
  await pressSave()
  mockAnswer = 'The sea'
  await act(() => rerender(page()))
  expect(mockSaveButton.mock.lastCall?.[0].visible).toBe(true)
  await pressSave()
  expect(mockSave).toHaveBeenCalledTimes(2)
  expect(mockSaveButton.mock.lastCall?.[0].visible).toBe(false)
})

it('tells users that they were removed from the group, instead of loading forever', async () => {
  mockAnswer = undefined
  await render(page())
  expect(screen.getByText('Hang tight!')).toBeTruthy()
  await act(async () => store.dispatch(UserSettingsChanged({communities: {}})))
  expect(screen.getByText(/no longer a member/)).toBeTruthy()
})
