import {configureStore} from '@reduxjs/toolkit'
import {renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {useUserCanInviteToEvent} from './useUserCanInviteToEvent'

const store = configureStore({reducer: {ui: () => ({})}})
const wrapper = ({children}: {children: ReactNode}) => <Provider store={store}>{children}</Provider>

it.each([
  ['the host', 'host', null, true],
  ['an admin', 'admin', {admin: true}, true],
  ['a member with the permission', 'holder', {invitesCreate: true}, true],
  ['another member', 'member', {}, false],
])('may invite: %s (%s, %j)', async (_, userId, rolePermissions, isAllowed) => {
  const event = {hostUserIds: {host: true}}
  const useAnswer = () => useUserCanInviteToEvent({event, rolePermissions, userId})
  expect((await renderHook(useAnswer, {wrapper})).result.current).toBe(isAllowed)
})
