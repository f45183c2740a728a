import {render} from '@testing-library/react-native'
import {PersonalInviteModal} from './PersonalInviteModal'

let mockInvite: object | null | undefined
jest.mock('./GroupCelebration', () => ({GroupCelebration: () => null}))
jest.mock('@/model/invites/usePersonalInviteQuery', () => ({
  usePersonalInviteQuery: () => ({data: mockInvite}),
}))

it.each([
  ['still on its way', undefined, false],
  ['to a group', {communityId: 'group'}, false],
  ['to an event', {eventId: 'event'}, true],
  ['gone', null, true],
])('an invitation %s makes way for the next one: %p → %p', async (_, invite, makesWay) => {
  mockInvite = invite
  const onClosed = jest.fn()
  const celebration = {onClosed, onDismiss: jest.fn(), onPress: jest.fn(), visible: true}
  await render(<PersonalInviteModal {...celebration} inviteId="invite" />)
  expect(onClosed).toHaveBeenCalledTimes(Number(makesWay))
})
