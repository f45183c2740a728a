import {render, screen} from '@testing-library/react-native'
import {MemberFacingMembershipTier} from './MemberFacingMembershipTier'

afterEach(() => jest.useRealTimers())

it.each([
  ['2026-06-11T23:00', /^10 days$/],
  ['2026-06-12T11:00', /^10 days$/],
  ['2026-06-12T12:00', /^11 days$/],
  ['2026-07-06T11:00', /^34 days$/],
  ['2026-07-06T13:00', /^2026-07-06$/],
  ['2026-06-02T11:00', null],
  ['2026-05-20T12:00', null],
])('at noon on 1 June, shows a free trial until %s as %s', async (end, text) => {
  jest.useFakeTimers({now: new Date('2026-06-01T12:00')})
  await render(
    <MemberFacingMembershipTier freeTrialEnd={+new Date(end)} plan={{id: 'p', name: 'Singer'}} />,
  )
  expect(screen.queryAllByText(/^Free trial/)).toHaveLength(text ? 1 : 0)
  expect(screen.queryAllByText(text ?? /\d/)).toHaveLength(text ? 1 : 0)
})
