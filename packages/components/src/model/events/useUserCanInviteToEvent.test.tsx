import {configureStore} from '@reduxjs/toolkit'
import {renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {useUserCanInviteToEvent} from './useUserCanInviteToEvent'

const store = configureStore({reducer: {ui: () => ({})}})
const wrapper = ({children}: {children: ReactNode}) => <Provider store={store}>{children}</Provider>

it.each([
  ['its host', 'host', null, true],
  ['an admin, also where one role alone invites', 'admin', {admin: true}, true],
  ['a holder of that role', 'holder', {invitesCreate: true}, true],
  ['another member', 'member', {}, false],
])('%s: %s, %j', async (_, userId, rolePermissions, isAllowed) => {
  const event = {hostUserIds: {host: true}}
  const useAnswer = () => useUserCanInviteToEvent({event, rolePermissions, userId})
  expect((await renderHook(useAnswer, {wrapper})).result.current).toBe(isAllowed)
})
