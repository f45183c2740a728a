import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {configureStore} from '@reduxjs/toolkit'
import {act, renderHook, waitFor} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {
  DynamicLinksServiceContext,
  NullDynamicLinksService,
} from '@/model/data/shortLinks/DynamicLinksService'
import {copyAppLink} from '@/model/device/copyText'
import {partialNavigation, ZorviNavigationProvider} from '@/model/navigation/useZorviNavigation'
import {useAppDownloadLinkGenerator} from './useAppDownloadLinkGenerator'

jest.mock('@/model/device/copyText')

const storeLink = 'https://link.example/?isi=1'
const links = {...NullDynamicLinksService, generateLink: async () => storeLink}
const goToExternalUri = jest.fn()
const wrapper = ({children}: {children: ReactNode}) => (
  <Provider store={configureStore({reducer: () => ({})})}>
    <QueryClientProvider client={new QueryClient()}>
      <DynamicLinksServiceContext value={links}>
        <ZorviNavigationProvider value={partialNavigation({goToExternalUri})}>
          {children}
        </ZorviNavigationProvider>
      </DynamicLinksServiceContext>
    </QueryClientProvider>
  </Provider>
)

it('opens the app store during the press, as Safari blocks later windows', async () => {
  jest.mocked(copyAppLink).mockReturnValue(new Promise(() => {}))
  const options = {context: 'onboarding', enabled: true, locationPath: '/members/c1'}
  const {result} = await renderHook(() => useAppDownloadLinkGenerator(options), {wrapper})
  await waitFor(() => expect(result.current.isLoading).toBe(false))
  await act(() => result.current.onInstallPress())
  expect(copyAppLink).toHaveBeenCalledWith(expect.stringMatching(/\/members\/c1$/))
  expect(goToExternalUri).toHaveBeenCalledWith(storeLink)
})
