import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {focusManager, QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {act, renderHook, waitFor} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {FirebaseFunctions} from '@/model/data/calls/FirebaseFunctions'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {MailchimpFirebase} from './MailchimpFirebase'
import {MailchimpApiKeyState, useMailchimpKey} from './useMailchimpKey'

jest.mock('@/model/data/calls/FirebaseFunctions')
const storeKey = jest.spyOn(MailchimpFirebase, 'SaveApiKey').mockReturnValue(async () => undefined)

/** Pending Mailchimp requests by API key, which the tests resolve or reject. */
const requests = new Map<string, PromiseWithResolvers<{data: null}>>()
jest.mocked(FirebaseFunctions).mockReturnValue({
  httpsCallable: (() => (payload: {apiKey: string}) => {
    const answer = Promise.withResolvers<{data: null}>()
    requests.set(payload.apiKey, answer)
    return answer.promise
  }) as never,
})

const open = async (storedKey: string) => {
  const queryClient = new QueryClient()
  const store = configureStore({
    reducer: (_, {type}: UnknownAction) => ({
      communities: {FIELD_ACTIVE_COMMUNITY_ID: type === 'another group' ? 'choir' : 'run'},
    }),
  })
  const {result} = await renderHook(() => useMailchimpKey(storedKey), {
    wrapper: ({children}: {children: ReactNode}) => (
      <QueryClientProvider client={queryClient}>
        <SnackbarDispatchContext value={jest.fn()}>
          <Provider store={store}>{children}</Provider>
        </SnackbarDispatchContext>
      </QueryClientProvider>
    ),
  })
  return {
    key: () => result.current,
    openOtherGroup: () => act(async () => void store.dispatch({type: 'another group'})),
    save: async (text: string) => {
      await act(async () => result.current.setText(text))
      await act(async () => void result.current.save())
      await waitFor(() => expect(requests.has(text)).toBe(true))
    },
  }
}

it('a late response affects neither a newer key nor another group', async () => {
  const {key, openOtherGroup, save} = await open('')
  await save('first')
  await save('second')
  await act(async () => requests.get('first')?.resolve({data: null}))
  expect(key().state).toBe(MailchimpApiKeyState.TESTING)
  await openOtherGroup()
  await act(async () => requests.get('second')?.resolve({data: null}))
  await waitFor(() => expect(key().state).toBe(MailchimpApiKeyState.VALID))
  expect(storeKey.mock.calls).toEqual([['second', 'run']])
})

it('a rejected key stays in its field, isn’t tested again and doesn’t replace the stored one', async () => {
  storeKey.mockClear()
  const {key, save} = await open('good')
  await save('mistyped')
  await act(async () => requests.get('mistyped')?.reject(new Error('refused')))
  await waitFor(() => expect(key().state).toBe(MailchimpApiKeyState.INVALID))
  expect(key()).toMatchObject({canSave: true, text: 'mistyped'})
  expect(storeKey).not.toHaveBeenCalled()
  await act(async () => {
    focusManager.setFocused(false)
    focusManager.setFocused(true)
    await new Promise(resolve => setTimeout(resolve, 10))
  })
  expect(key().state).toBe(MailchimpApiKeyState.INVALID)
  focusManager.setFocused(undefined)
})
