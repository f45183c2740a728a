import {configureStore} from '@reduxjs/toolkit'
import {act, renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {requireConnection} from '@/model/data/database/writeWhileConnected'
import {
  type DynamicLinksService,
  DynamicLinksServiceContext,
} from '@/model/data/shortLinks/DynamicLinksService'
import {InvitesFirebase} from '@/model/invites/InvitesFirebase'
import {openShareSheet} from '@/model/invites/shareSheet'
import {startTranslations} from '@/translations/startTranslations'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {useInviteChannels} from './useInviteChannels'

jest.mock('@/model/data/database/writeWhileConnected')
jest.mock('@/model/invites/shareSheet')

const store = configureStore({reducer: () => ({auth: {activeUserId: 'u1'}, userSettings: {}})})
const links: DynamicLinksService = {
  generateLink: async () => '',
  generateShortLink: async ({path}) => `https://go.example${path}`,
}
const wrapper = ({children}: {children: ReactNode}) => (
  <Provider store={store}>
    <DynamicLinksServiceContext value={links}>
      <SnackbarDispatchContext value={jest.fn()}>{children}</SnackbarDispatchContext>
    </DynamicLinksServiceContext>
  </Provider>
)

it.each([
  ['is stored once it was shared', 'shared', true, ['share']],
  ['leaves no record when the sheet is closed again', 'dismissed', true, []],
  ['isn’t offered without a line, which its record takes', undefined, false, []],
] as const)('an invitation %s', async (_, outcome, isConnected, stored) => {
  startTranslations()
  const saved = jest.spyOn(InvitesFirebase, 'CreatePersonalInvite').mockResolvedValue(undefined)
  saved.mockClear()
  const sheet = jest.mocked(openShareSheet).mockReset()
  if (outcome) sheet.mockResolvedValue({outcome})
  const connection = jest.mocked(requireConnection).mockReset()
  if (!isConnected) connection.mockRejectedValue(new Error('offline'))

  const communityProfile = {communityId: 'c1', communityName: 'Night Owls'}
  const input = {communityProfile, context: 'groupCreate', inviteType: 'member'}
  const {result} = await renderHook(() => useInviteChannels(input), {wrapper})
  await act(() => result.current.generateLink())
  await act(() => result.current.share())

  expect(sheet).toHaveBeenCalledTimes(isConnected ? 1 : 0)
  expect(saved.mock.calls.map(([{type}]) => type)).toEqual(stored)
})
