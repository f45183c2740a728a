import {createNavigationContainerRef, NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, screen, waitFor} from '@testing-library/react-native'
import {PaperProvider} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {EditableImage} from '@/features/media/editableImage/EditableImage'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {CommunityProfileLoaded} from '@/model/groups/groupsActions'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {partialNavigation, ZorviNavigationProvider} from '@/model/navigation/useZorviNavigation'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {GroupAppearanceForm} from './GroupAppearanceForm'
import {GroupAppearanceFormContextProvider} from './GroupAppearanceFormContext'

const mockCall = jest.fn(async (_payload: object): Promise<object> => ({}))
const mockWrite = jest.fn(async (_change: object) => undefined)

jest.mock('@/features/media/editableImage/EditableImage', () => ({EditableImage: jest.fn()}))
jest.mock('@/model/data/calls/FirebaseFunctions', () => ({
  ...jest.requireActual<object>('@/model/data/calls/FirebaseFunctions'),
  FirebaseFunctions: () => ({
    httpsCallable: () => async (payload: object) => ({data: await mockCall(payload)}),
  }),
}))
jest.mock('@/model/data/database/FirebaseDatabase', () => ({
  FirebaseDatabase: () => ({ref: () => ({off: jest.fn(), on: jest.fn(), update: mockWrite})}),
}))
jest.mock('@/model/data/database/writeWhileConnected', () => ({
  writeWhileConnected: (write: () => Promise<unknown>) => write(),
}))

const stored: CommunityProfileRecord = {
  communityId: 'run',
  communityName: 'Harbour Runners',
  description: 'We run.',
  heroImageUrl: '',
  iconUrl: '',
  isPrivate: false,
  locationName: 'Pier',
  requirements: '',
  vanityUrl: 'harbour',
}
const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}
const Stack = createNativeStackNavigator()
const client = createQueryClient()
const goBack = jest.fn()
const container = createNavigationContainerRef()

beforeEach(() => {
  jest.clearAllMocks()
  jest.useFakeTimers()
})
afterEach(() => {
  clearQueryCache(client)
  jest.useRealTimers()
})

const open = async () => {
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  const load = (profile: CommunityProfileRecord) =>
    store.dispatch(CommunityProfileLoaded({communityId: 'run', profile}))
  load(stored)
  await render(
    <QueryClientProvider client={client}>
      <Provider store={store}>
        <ZorviNavigationProvider value={partialNavigation({goBack})}>
          <SafeAreaProvider initialMetrics={metrics}>
            <PaperProvider>
              <SnackbarDispatchContext value={jest.fn()}>
                <GroupAppearanceFormContextProvider>
                  <NavigationContainer
                    initialState={{index: 1, routes: [{name: 'Settings'}, {name: 'Editor'}]}}
                    ref={container}
                  >
                    <Stack.Navigator>
                      <Stack.Screen name="Settings">{() => null}</Stack.Screen>
                      <Stack.Screen name="Editor">
                        {() => <GroupAppearanceForm communityId="run" />}
                      </Stack.Screen>
                    </Stack.Navigator>
                  </NavigationContainer>
                </GroupAppearanceFormContextProvider>
              </SnackbarDispatchContext>
            </PaperProvider>
          </SafeAreaProvider>
        </ZorviNavigationProvider>
      </Provider>
    </QueryClientProvider>,
  )
  return load
}

const field = (label: string) => screen.getByLabelText(label)
const enter = (label: string, text: string) => fireEvent.changeText(field(label), text)
const save = () => fireEvent.press(screen.getByRole('button', {name: 'Save'}))

it('keeps edited fields when the stored profile changes, and updates the others', async () => {
  const load = await open()
  await enter('Name', 'Harbour Walkers')
  await act(async () => load({...stored, communityName: 'Runners', locationName: 'New pier'}))
  expect(field('Name')).toHaveDisplayValue('Harbour Walkers')
  expect(field('Location')).toHaveDisplayValue('New pier')
  // A field that was reset to its stored value follows the stored profile again.
  await enter('Location', 'Lighthouse')
  await enter('Location', 'New pier')
  await act(async () => load({...stored, locationName: 'Beach'}))
  expect(field('Location')).toHaveDisplayValue('Beach')

  // The save is still based on the name that was stored when editing started.
  await enter('Name', 'Harbour Walkers and Runners')
  await save()
  const baseValue = {'asRead//communityProfiles/run/communityName': 'Harbour Runners'}
  await waitFor(() => expect(mockWrite).toHaveBeenCalledWith(expect.objectContaining(baseValue)))
})

it('enables Save only while the fields differ from the stored profile, and no photo is uploading', async () => {
  await open()
  const button = () => screen.getByRole('button', {name: 'Save'})
  expect(button()).toBeDisabled()
  await enter('Location', 'Lighthouse')
  expect(button()).toBeEnabled()
  const {onUploadComplete, onUploadStart} = jest.mocked(EditableImage).mock.lastCall![0]
  const picture = {contentType: '', height: 1, localUri: '', photoId: '', width: 1}
  await act(async () => onUploadStart?.(picture, new Promise(() => {})))
  expect(button()).toBeDisabled()
  await act(async () => onUploadComplete?.(picture, {success: false}))
  expect(button()).toBeEnabled()
  await enter('Location', 'Pier ')
  expect(button()).toBeDisabled()
})

it('saves the changes and closes the screen', async () => {
  await open()
  await enter('Name', ' Harbour Walkers ')
  await save()
  await waitFor(() => expect(goBack).toHaveBeenCalled())
  const path = '/communityProfiles/run/communityName'
  expect(mockWrite).toHaveBeenCalledWith(expect.objectContaining({[path]: 'Harbour Walkers'}))
  expect(mockWrite).toHaveBeenCalledTimes(1)
})

it('keeps the screen open with the entered text when saving fails', async () => {
  mockWrite.mockRejectedValueOnce(new Error('refused'))
  await open()
  await enter('Name', 'Harbour Walkers')
  await save()
  expect(await screen.findByText('Something went wrong')).toBeOnTheScreen()
  expect(field('Name')).toHaveDisplayValue('Harbour Walkers')
  expect(goBack).not.toHaveBeenCalled()
})

it('opens no preview if the user leaves during the save', async () => {
  const response = Promise.withResolvers<undefined>()
  mockWrite.mockReturnValueOnce(response.promise)
  await open()
  await enter('Name', 'Harbour Walkers')
  await fireEvent.press(screen.getByRole('button', {name: 'Save & Preview'}))
  await act(async () => container.goBack())
  expect(container.getCurrentRoute()?.name).toBe('Editor')
  await act(async () => response.resolve(undefined))
  expect(container.getCurrentRoute()?.name).toBe('Settings')
})

it.each([
  ['a name of 3 characters', 'Name', 'Run', 'Group name is too short'],
  ['a link of another group', 'Group link', 'taken', 'Group link already taken!'],
])('rejects %s without saving', async (_, label, text, error) => {
  mockCall.mockResolvedValue({statusCode: 'vanity-url-already-exists'})
  await open()
  await enter(label, text)
  await save()
  expect(await screen.findByText(error)).toBeOnTheScreen()
  expect(mockWrite).not.toHaveBeenCalled()
})
