import {configureStore} from '@reduxjs/toolkit'
import {renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {useGroupMembershipStatuses} from './useGroupMembershipStatuses'

jest.mock('./PaymentsFirebase', () => ({
  PaymentsFirebase: {PaidMembershipStatusListener_ForGroup: () => () => undefined},
}))

it.each([
  ['shows leaders who has to pay', true, ['ann']],
  ['shows former leaders none of the old statuses on their device', false, []],
])('%s', async (_, isLead, userIds) => {
  const state = {
    auth: {activeUserId: 'me'},
    communities: {FIELD_COMMUNITY_MEMBERS: {choir: {me: {isLead}}}},
    stripe: {membershipStatus: {choir: {ann: {status: 'past_due'}}}},
    ui: {},
  }
  const store = configureStore({reducer: () => state})
  const wrapper = ({children}: {children: ReactNode}) => (
    <Provider store={store}>{children}</Provider>
  )
  const {result} = await renderHook(() => useGroupMembershipStatuses('choir'), {wrapper})
  expect(Object.keys(result.current)).toEqual(userIds)
})
