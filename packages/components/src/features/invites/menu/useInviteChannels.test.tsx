import {configureStore} from '@reduxjs/toolkit'
import {act, renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {requireConnection} from '@/model/data/database/writeWhileConnected'
import {
  type DynamicLinksService,
  DynamicLinksServiceContext,
} from '@/model/data/shortLinks/DynamicLinksService'
import {copyText} from '@/model/device/copyText'
import {InvitesFirebase} from '@/model/invites/InvitesFirebase'
import {openShareSheet} from '@/model/invites/shareSheet'
import {startTranslations} from '@/translations/startTranslations'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {useInviteChannels} from './useInviteChannels'

jest.mock('@/model/data/database/writeWhileConnected')
jest.mock('@/model/device/copyText')
jest.mock('@/model/invites/shareSheet')

const store = configureStore({reducer: () => ({auth: {activeUserId: 'u1'}, userSettings: {}})})
const links: DynamicLinksService = {
  generateLink: async () => '',
  generateShortLink: async ({path}) => `https://go.example${path}`,
}
const showSnackbar = jest.fn()
const wrapper = ({children}: {children: ReactNode}) => (
  <Provider store={store}>
    <DynamicLinksServiceContext value={links}>
      <SnackbarDispatchContext value={showSnackbar}>{children}</SnackbarDispatchContext>
    </DynamicLinksServiceContext>
  </Provider>
)

const communityProfile = {communityId: 'c1', communityName: 'Night Owls'}
const input = {communityProfile, context: 'groupCreate', inviteType: 'member'}

it.each([
  ['is stored after it was shared', 'shared', true, ['share']],
  ['isn’t stored if the share sheet is dismissed', 'dismissed', true, []],
  ['can’t be shared offline, because it couldn’t be stored', 'shared', false, []],
] as const)('an invitation %s', async (_, outcome, isConnected, stored) => {
  startTranslations()
  const saved = jest.spyOn(InvitesFirebase, 'CreatePersonalInvite').mockResolvedValue(undefined)
  saved.mockClear()
  const shared: string[] = []
  jest.mocked(openShareSheet).mockImplementation(async link => {
    shared.push(await link)
    return {outcome}
  })
  const connection = jest.mocked(requireConnection).mockReset()
  if (!isConnected) connection.mockRejectedValue(new Error('offline'))

  const {result} = await renderHook(() => useInviteChannels(input), {wrapper})
  await act(() => result.current.generateLink())
  await act(() => result.current.share())

  expect(shared).toHaveLength(isConnected ? 1 : 0)
  expect(saved.mock.calls.map(([{type}]) => type)).toEqual(stored)
})

it.each([
  ['is copied', true],
  ['that can’t be stored isn’t copied, and shows an error', false],
])('an invitation %s, and the clipboard is called during the press', async (_, isStored) => {
  startTranslations()
  const saved = jest.spyOn(InvitesFirebase, 'CreatePersonalInvite')
  if (isStored) saved.mockResolvedValue(undefined)
  else saved.mockRejectedValue(new Error('refused'))
  const copied: string[] = []
  const copy = jest
    .mocked(copyText)
    .mockReset()
    .mockImplementation(async link => void copied.push(await link))
  const {result} = await renderHook(() => useInviteChannels(input), {wrapper})
  await act(() => result.current.generateLink())
  showSnackbar.mockClear()
  await act(async () => {
    const copying = result.current.copy()
    expect(copy).toHaveBeenCalledTimes(1)
    expect(await copying).toBe(isStored)
  })
  expect(copied).toHaveLength(isStored ? 1 : 0)
  const text = isStored ? 'Invite link copied' : 'Copying didn’t work. Please try again'
  expect(showSnackbar.mock.calls).toMatchObject([[{payload: {text}}]])
})

it('keeps the stored link in the QR code when the group is renamed meanwhile', async () => {
  const saved = jest.spyOn(InvitesFirebase, 'CreatePersonalInvite').mockResolvedValue(undefined)
  saved.mockClear()
  const {rerender, result} = await renderHook(useInviteChannels, {initialProps: input, wrapper})
  await act(() => result.current.generateLink())
  await act(() => result.current.showQrCode())
  await rerender({...input, communityProfile: {...communityProfile, communityName: 'Early Birds'}})
  await act(() => result.current.generateLink())
  expect(result.current.qrLink).toContain(saved.mock.calls[0]?.[0].inviteId)
})
