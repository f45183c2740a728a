import {configureStore} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {rootReducer} from '@/model/root/rootReducer'
import {startTranslations} from '@/translations/startTranslations'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {TestId} from '@/ui/testIds/TestId'
import {PureMyProfile} from './MyProfileEditScreen'

jest.mock('@/model/data/calls/FirebaseFunctionsCallable')
jest.mock('@/ui/overlays/dialogs/ZorviAlert', () => ({ZorviAlert: () => null}))
jest.mock('./EditableProfilePhotos', () => ({EditableProfilePhotos: () => null}))
const mockClose = jest.fn()
jest.mock('@/model/navigation/useCloseScreen', () => ({useCloseScreen: () => mockClose}))
const mockGuard = jest.fn()
jest.mock('@/ui/forms/LeaveGuard', () => ({
  LeaveGuard: (props: {hasUnsavedChanges: boolean}) => {
    mockGuard(props.hasUnsavedChanges)
    return null
  },
}))

const metrics = {
  frame: {height: 844, width: 390, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

it('closes without a question when saving again after a lost response', async () => {
  startTranslations()
  const store = configureStore({reducer: rootReducer})
  const form = (bio: string) => (
    <SafeAreaProvider initialMetrics={metrics}>
      <Provider store={store}>
        <SnackbarDispatchContext value={jest.fn()}>
          <PureMyProfile
            record={{bio, firstName: 'Ann', goals: '', lastName: '', profileLink: ''}}
            userId="u1"
          />
        </SnackbarDispatchContext>
      </Provider>
    </SafeAreaProvider>
  )
  const {rerender} = await render(form(''))
  await fireEvent.changeText(screen.getByTestId(TestId.MyProfile_AboutMeInput), 'Sailor')
  jest.mocked(FirebaseFunctionsCallable).mockRejectedValueOnce(new Error('lost'))
  const save = screen.getByTestId(TestId.MyProfile_Save)
  await fireEvent.press(save)
  await act(() => rerender(form('Sailor')))
  expect(mockClose).not.toHaveBeenCalled()
  expect(mockGuard).toHaveBeenLastCalledWith(true)

  jest.spyOn(performance, 'now').mockReturnValue(Infinity)
  await fireEvent.press(save)
  expect(mockClose).toHaveBeenCalledTimes(1)
  expect(mockGuard).toHaveBeenLastCalledWith(false)
  expect(FirebaseFunctionsCallable).toHaveBeenCalledTimes(1)
})
