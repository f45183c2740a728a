import {configureStore} from '@reduxjs/toolkit'
import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {act, render} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {LoggingContext} from '@/model/analytics/LoggingContext'
import {LoggingService} from '@/model/analytics/LoggingService'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {startTranslations} from '@/translations/startTranslations'
import {PrivateInfoFormProvider, type PrivateInfoFormState} from './PrivateInfoFormProvider'

jest.mock('@/model/account/privateInfo/usePrivateInfoQuery', () => ({
  usePrivateInfoQuery: () => ({data: null, refetch: () => undefined}),
}))

it('logs an invalid form once, with the error of each field', async () => {
  startTranslations()
  const logger = new LoggingService()
  const logEvent = jest.spyOn(logger, 'logEvent')
  const newMemberSettings = {birthDate: true, customQuestions: {q1: 'Shoe size?', q2: 'Team?'}}
  const onSubmit = jest.fn()
  let form: PrivateInfoFormState | undefined
  await render(
    <QueryClientProvider client={new QueryClient()}>
      <Provider store={configureStore({reducer: () => ({auth: {}, userSettings: {}})})}>
        <LoggingContext value={logger}>
          <CommunityContext value={{communityId: 'c1', communityProfile: {newMemberSettings}}}>
            <PrivateInfoFormProvider onSubmit={onSubmit}>
              {state => {
                form = state
                return null
              }}
            </PrivateInfoFormProvider>
          </CommunityContext>
        </LoggingContext>
      </Provider>
    </QueryClientProvider>,
  )
  await act(async () => {
    for (const [field, answer] of Object.entries({birthDay: '3', birthMonth: '4', birthYear: '1'}))
      form?.setValue(field as 'birthDay', answer)
    form?.setValue('customResponses.q2', 'Owls')
  })
  await act(async () => form?.submit())

  expect(onSubmit).not.toHaveBeenCalled()
  expect(logEvent.mock.calls).toEqual([
    [
      'PrivateInfo_Error',
      {errors: {birthYear: 'Invalid', customResponses: {q1: 'Required'}, email: 'Required'}},
    ],
  ])
})
