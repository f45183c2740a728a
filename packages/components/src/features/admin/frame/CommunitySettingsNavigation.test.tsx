import {act, render} from '@testing-library/react-native'
import {CommunitySettingsNavigation} from './CommunitySettingsNavigation'

const mockClose = jest.fn()
jest.mock('@/model/navigation/useCloseScreen', () => ({useCloseScreen: () => mockClose}))
jest.mock('@/ui/forms/LeaveGuard', () => ({LeaveGuard: () => null}))
jest.mock('@/ui/overlays/dialogs/ZorviAlert', () => ({ZorviAlert: () => null}))
jest.mock('@/ui/layout/header/MobileHeader', () => ({
  MobileHeader: ({right}: {right: unknown}) => right,
}))
type SaveButton = {onPress: () => void; visible: boolean}
const mockSaveButton = jest.fn((_props: SaveButton) => null)
jest.mock('@/ui/buttons/ConfirmButton', () => ({
  ConfirmButton: (props: SaveButton) => mockSaveButton(props),
}))

it('can be saved again after a lost response, although the record has changed', async () => {
  jest.useFakeTimers()
  const onCommit = jest.fn(async () => true).mockRejectedValueOnce(new Error('lost'))
  const page = (hasChanged: boolean) => (
    <CommunitySettingsNavigation hasChanged={hasChanged} headerTitle="" onCommit={onCommit}>
      {null}
    </CommunitySettingsNavigation>
  )
  const {rerender} = await render(page(true))
  const pressSave = () =>
    act(async () => {
      mockSaveButton.mock.lastCall?.[0].onPress()
      await jest.advanceTimersByTimeAsync(1000)
    })
  await pressSave()
  await act(() => rerender(page(false)))
  expect(mockSaveButton.mock.lastCall?.[0].visible).toBe(true)
  await pressSave()
  expect(mockClose).toHaveBeenCalled()
})
