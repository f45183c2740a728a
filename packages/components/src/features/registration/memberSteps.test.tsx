import {render} from '@testing-library/react-native'
import {DownloadAppFrame} from '@/features/joining/flowSteps/DownloadAppFrame'
import {DownloadAppStep} from './memberSteps'
import {RegistrationFlowContext} from './RegistrationFlowContext'

jest.mock('@/features/joining/flowSteps/DownloadAppFrame', () => ({
  DownloadAppFrame: jest.fn(() => null),
}))

it.each([
  ['of a group', {communityId: 'c1', eventId: 'e1'}, '/events/c1/e1'],
  ['without a group', {communityId: '', eventId: 'e1'}, '/event/e1'],
])('the installed app opens the registered event %s', async (_, event, path) => {
  await render(
    <RegistrationFlowContext value={{state: {event}} as never}>
      <DownloadAppStep screenName="downloadApp" visible />
    </RegistrationFlowContext>,
  )
  expect(jest.mocked(DownloadAppFrame).mock.lastCall?.[0].locationPath).toBe(path)
})
