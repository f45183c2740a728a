import {configureStore} from '@reduxjs/toolkit'
import {act, render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {BuildVariant} from '@/config/buildVariants'
import {Experiments} from '@/model/analytics/experiments/Experiments'
import {ExperimentFlagsReset} from '@/model/analytics/experiments/experimentsSlice'
import {rootReducer} from '@/model/root/rootReducer'
import {ScreenTitle} from './ScreenTitle'

jest.mock('@/model/roles/useHasRolePermission', () => ({useHasRolePermission: () => true}))

it('the add button of open topics follows a change of the feature flag', async () => {
  const store = configureStore({reducer: rootReducer})
  Experiments.initialize(store, [], 'ios', BuildVariant.BETA)
  await render(
    <Provider store={store}>
      <ScreenTitle screen="topics" />
    </Provider>,
  )
  expect(screen.getByText('Add Topic')).toBeOnTheScreen()
  await act(async () => void store.dispatch(ExperimentFlagsReset({Topics_CreateFlow: true})))
  expect(screen.queryByText('Add Topic')).toBeNull()
})
