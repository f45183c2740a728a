import {configureStore} from '@reduxjs/toolkit'
import {fireEvent, render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {partialNavigation, ZorviNavigationProvider} from '@/model/navigation/useZorviNavigation'
import {MembershipTierPlaceholder} from './MembershipTierPlaceholder'

const title = 'Create your first membership plan'

it.each([
  ['the short placeholder', false, 'Create new plan', [title]],
  [
    'the full placeholder',
    true,
    'Create membership plan',
    [title, /members can pay when they join/],
  ],
])('%s opens the editor for a new plan', async (_, fullContent, label, texts) => {
  const open = jest.fn(() => () => undefined)
  await render(
    <Provider store={configureStore({reducer: () => null})}>
      <ZorviNavigationProvider
        value={partialNavigation({goToGroupAdmin_CreateMembershipTier: open})}
      >
        <MembershipTierPlaceholder fullContent={fullContent} />
      </ZorviNavigationProvider>
    </Provider>,
  )
  for (const text of texts) expect(screen.getByText(text)).toBeOnTheScreen()
  await fireEvent.press(screen.getByText(label))
  expect(open).toHaveBeenCalledTimes(1)
})
