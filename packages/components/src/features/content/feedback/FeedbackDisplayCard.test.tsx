import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {sharedRootReducerConfig} from '@/model/root/rootReducer'
import {FeedbackDisplayCard} from './FeedbackDisplayCard'

jest.mock('@/model/navigation/useZorviNavigation')

it.each([
  ['may', true, 1],
  ['may not', false, 0],
])('tells admins that they %s publish a text', async (_, permissionToReuse, count) => {
  const submitter = {fullName: 'Lee', photoUrl: 'https://photos/lee.jpg'}
  const testimonialText = 'Best night of my month'
  const feedback = {permissionToReuse, submitter, testimonialText, userId: 'lee'}
  await render(
    <Provider store={configureStore({reducer: combineReducers(sharedRootReducerConfig())})}>
      <FeedbackDisplayCard feedbackSubmission={feedback} isOwnFeedback={false} />
    </Provider>,
  )
  expect(screen.getByText(/Best night/)).toBeTruthy()
  expect(screen.queryAllByText('Organizers can share publicly')).toHaveLength(count)
})
