import {render} from '@testing-library/react-native'
import {PersonalInviteModal} from './PersonalInviteModal'

let mockInvite: object | null | undefined
jest.mock('./GroupCelebration', () => ({GroupCelebration: () => null}))
jest.mock('@/model/invites/usePersonalInviteQuery', () => ({
  usePersonalInviteQuery: () => ({data: mockInvite}),
}))

it.each([
  ['that is loading', undefined, false],
  ['to a group', {communityId: 'group'}, false],
  ['to an event', {eventId: 'event'}, true],
  ['that no longer exists', null, true],
])('skips an invitation %s: %p → %p', async (_, invite, isSkipped) => {
  mockInvite = invite
  const onClosed = jest.fn()
  const celebration = {onClosed, onDismiss: jest.fn(), onPress: jest.fn(), visible: true}
  await render(<PersonalInviteModal {...celebration} inviteId="invite" />)
  expect(onClosed).toHaveBeenCalledTimes(Number(isSkipped))
})
