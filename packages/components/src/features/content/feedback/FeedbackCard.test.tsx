import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {fireEvent, render, screen} from '@testing-library/react-native'
import {PaperProvider} from 'react-native-paper'
import {Provider} from 'react-redux'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {sharedRootReducerConfig} from '@/model/root/rootReducer'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {FeedbackCard} from './FeedbackCard'

jest.mock('@/model/data/calls/FirebaseFunctionsCallable')
jest.mocked(FirebaseFunctionsCallable).mockRejectedValue(new Error('offline'))

it('keeps the input after an error, but not for another group', async () => {
  const store = configureStore({reducer: combineReducers(sharedRootReducerConfig())})
  const sheetOf = (communityId: string) => (
    <Provider store={store}>
      <PaperProvider>
        <SnackbarProvider>
          <FeedbackCard communityId={communityId} onDismiss={() => {}} visible />
        </SnackbarProvider>
      </PaperProvider>
    </Provider>
  )
  const text = () => screen.getByTestId('Feedback_ImprovementForm').props.value
  const {rerender} = await render(sheetOf('runners'))
  await fireEvent.press(screen.getByTestId('Feedback_Rating-2'))
  await fireEvent.changeText(screen.getByTestId('Feedback_ImprovementForm'), 'Start later')
  await fireEvent.press(screen.getByTestId('Feedback_Submit'))
  expect(text()).toBe('Start later')

  await rerender(sheetOf('choir'))
  await fireEvent.press(screen.getByTestId('Feedback_Rating-5'))
  expect(text()).toBe('')
})
