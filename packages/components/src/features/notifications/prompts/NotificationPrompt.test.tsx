import {act, render, screen} from '@testing-library/react-native'
import {PaperProvider} from 'react-native-paper'
import {softPromptDialog} from '../../../model/notifications/prompts/softPromptDialog'
import {ZorviModal} from '../../../ui/overlays/ZorviModal'
import {NotificationPrompt} from './NotificationPrompt'

it('asks only when nothing lies over the screen, and then stays', async () => {
  const draw = (isOtherOpen: boolean) => (
    <PaperProvider>
      <NotificationPrompt />
      <ZorviModal visible={isOtherOpen} />
    </PaperProvider>
  )
  const {rerender} = await render(draw(true))
  await act(async () => softPromptDialog.set({context: 'FIRST_RUN', onAnswer: () => undefined}))
  expect(screen.queryByText('Turn on notifications')).toBeNull()
  await rerender(draw(false))
  await screen.findByText('Turn on notifications')
  await act(async () => softPromptDialog.set(undefined))
})
