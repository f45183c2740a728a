import {configureStore} from '@reduxjs/toolkit'
import {fireEvent, render, screen} from '@testing-library/react-native'
import {use} from 'react'
import {Text} from 'react-native'
import {PaperProvider} from 'react-native-paper'
import {Provider} from 'react-redux'
import {OverlayPortal} from '@/ui/overlays/OverlayPortal'
import {
  PaywallVisibilityContext,
  PaywallVisibilityContextProvider,
} from './PaywallVisibilityContext'

function Offer() {
  const [, setVisibility] = use(PaywallVisibilityContext)
  return <Text onPress={() => setVisibility({visible: true})}>Join</Text>
}

const SignUp = () => use(PaywallVisibilityContext)[0].visible && <Text>Plans</Text>

it('opens the screen’s paywall from a nested sheet', async () => {
  await render(
    <Provider store={configureStore({reducer: () => ({stripe: {}})})}>
      <PaperProvider>
        <PaywallVisibilityContextProvider>
          <OverlayPortal>
            <OverlayPortal>
              <Offer />
            </OverlayPortal>
          </OverlayPortal>
          <SignUp />
        </PaywallVisibilityContextProvider>
      </PaperProvider>
    </Provider>,
  )
  await fireEvent.press(screen.getByText('Join'))
  expect(screen.getByText('Plans')).toBeTruthy()
})
