import {fireEvent, render, screen, waitFor} from '@testing-library/react-native'
import {setStringAsync} from 'expo-clipboard'
import {Text, View} from 'react-native'
import {Portal} from 'react-native-paper'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {ZorviConfigContextProvider} from '@/config/ZorviConfigContext'
import {resolveDynamicLink} from '@/model/data/shortLinks/resolveDynamicLink'
import {ZorviNavigationProvider} from '@/model/navigation/useZorviNavigation'
import type {ZorviNavigation} from '@/model/navigation/ZorviNavigation'
import {ZorviHyperlink} from './ZorviHyperlink'

jest.mock('@/model/data/shortLinks/resolveDynamicLink')
jest.mock('expo-clipboard', () => ({setStringAsync: jest.fn(async () => true)}))

const config = {
  ...GetZorviConfig('prod'),
  FIREBASE_DYNAMIC_LINK_HOST_NAMES: ['link.zorvi.example'],
  UNIVERSAL_LINK_HOST_NAMES: ['app.zorvi.example'],
}
const navigation = {
  goBack: jest.fn(),
  goToDeepLink: jest.fn(),
  goToExternalUri: jest.fn(),
} satisfies Partial<ZorviNavigation>

const renderText = (text: string) =>
  render(
    <ZorviConfigContextProvider config={config}>
      <ZorviNavigationProvider value={navigation as unknown as ZorviNavigation}>
        <Portal.Host>
          <ZorviHyperlink>
            <View>
              <Text>{text}</Text>
            </View>
          </ZorviHyperlink>
        </Portal.Host>
      </ZorviNavigationProvider>
    </ZorviConfigContextProvider>,
  )

beforeEach(() => jest.clearAllMocks())

it.each([
  ['of the app, in capitals', 'https://APP.zorvi.example/e/1?a=b', 'goToDeepLink', '/e/1?a=b'],
  ['of the short-link service', 'https://link.zorvi.example/x', 'goToDeepLink', '/g/c1?b=2'],
  ['of another host', 'https://example.com/e/1', 'goToExternalUri', 'https://example.com/e/1'],
] as const)('opens a link %s', async (_, link, action, target) => {
  jest.mocked(resolveDynamicLink).mockResolvedValue('https://app.zorvi.example/g/c1?b=2')
  await renderText(`Look: ${link}`)
  await fireEvent.press(screen.getByRole('link'))
  await waitFor(() => expect(navigation[action].mock.calls[0]?.[0]).toBe(target))
})

it("opens a short link in the browser when it can't be resolved", async () => {
  jest.mocked(resolveDynamicLink).mockRejectedValue(new Error('offline'))
  await renderText('https://link.zorvi.example/x')
  await fireEvent.press(screen.getByRole('link'))
  await waitFor(() =>
    expect(navigation.goToExternalUri).toHaveBeenCalledWith('https://link.zorvi.example/x'),
  )
})

it('copies a link on a long press, without opening it', async () => {
  await renderText('https://example.com/e/1')
  await fireEvent(screen.getByRole('link'), 'longPress')
  expect(setStringAsync).toHaveBeenCalledWith('https://example.com/e/1')
  expect(await screen.findByText('Link copied')).toBeOnTheScreen()
  expect(navigation.goToExternalUri).not.toHaveBeenCalled()
})
