import {configureStore} from '@reduxjs/toolkit'
import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import type {MemberPrivateInfo} from '@/model/account/privateInfo/privateInfoRecords'
import {rootReducer} from '@/model/root/rootReducer'
import {startTranslations} from '@/translations/startTranslations'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {TestId} from '@/ui/testIds/TestId'
import {EditPrivateInfo} from './EditPrivateInfo'

let mockAnswers: MemberPrivateInfo
jest.mock('@/model/account/privateInfo/usePrivateInfoQuery', () => ({
  usePrivateInfoQuery: () => ({data: mockAnswers, refetch: () => undefined}),
}))
jest.mock('@/model/groups/profile/useCommunityProfile', () => {
  const profile = {newMemberSettings: {customQuestions: {q1: 'Shoe size?'}, emergencyContact: true}}
  return {useCommunityProfile: () => profile}
})
const mockGuard = jest.fn()
jest.mock('@/ui/forms/LeaveGuard', () => ({
  LeaveGuard: (props: {hasUnsavedChanges: boolean}) => {
    mockGuard(props.hasUnsavedChanges)
    return null
  },
}))

it('asks before leaving only if the user has changed an answer, not another device', async () => {
  startTranslations()
  const client = new QueryClient()
  const store = configureStore({reducer: rootReducer})
  const form = () => (
    <QueryClientProvider client={client}>
      <Provider store={store}>
        <SnackbarDispatchContext value={jest.fn()}>
          <EditPrivateInfo communityId="c1" onSuccess={() => undefined} />
        </SnackbarDispatchContext>
      </Provider>
    </QueryClientProvider>
  )
  mockAnswers = {customResponses: {q1: '42'}, emergencyContactName: 'Ann'}
  const {rerender} = await render(form())
  mockAnswers = {customResponses: {q1: '43'}, emergencyContactName: 'Bob'}
  await act(() => rerender(form()))
  const contact = screen.getByTestId(TestId.PrivateInfo_EmergencyContactName)
  expect(contact).toHaveProp('value', 'Bob')
  expect(mockGuard).toHaveBeenLastCalledWith(false)

  const answer = screen.getByTestId(`${TestId.PrivateInfo_CustomInput}-1`)
  await fireEvent.changeText(answer, '44')
  expect(mockGuard).toHaveBeenLastCalledWith(true)
  mockAnswers = {...mockAnswers, emergencyContactName: 'Cem'}
  await act(() => rerender(form()))
  expect(answer).toHaveProp('value', '44')
  expect(mockGuard).toHaveBeenLastCalledWith(true)
  await fireEvent.changeText(answer, '43')
  expect(mockGuard).toHaveBeenLastCalledWith(false)
})
