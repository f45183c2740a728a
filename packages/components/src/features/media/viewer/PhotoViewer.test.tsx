import {act, fireEvent, render, screen} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {PhotoViewer} from './PhotoViewer'

type ModalProps = {children: ReactNode; visible: boolean}
const mockModal = ({children, visible}: ModalProps) => visible && children
jest.mock('@/ui/layout/header/MobileHeader', () => ({
  MobileHeader: ({right}: {right: ReactNode}) => right,
}))
jest.mock('@/ui/overlays/NativeModal', () => ({
  NativeModal: (props: ModalProps) => mockModal(props),
}))
jest.mock('@/ui/overlays/menus/ZorviContextualMenu', () => ({
  ZorviContextualMenu: (props: ModalProps) => mockModal(props),
}))
jest.mock('./PhotoPage', () => ({PhotoPage: () => null}))

// FlatList renders more pages after a delay.
beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

const photos = [{photoId: 'first'}, {photoId: 'next'}]

const openConfirmation = async () => {
  let respond = () => {}
  const deletePhoto = jest.fn(() => new Promise<void>(resolve => (respond = resolve)))
  const renderViewer = (shown: typeof photos) => (
    <PhotoViewer
      deleteEnabled
      onDelete={deletePhoto}
      onDismiss={jest.fn()}
      state={{photos: shown}}
      visible
    />
  )
  const {rerender} = await render(renderViewer(photos))
  await fireEvent.press(screen.getByRole('button', {name: 'Delete'}))
  return {
    respond: () => act(async () => respond()),
    deletePhoto,
    show: (shown: typeof photos) => rerender(renderViewer(shown)),
  }
}

it('keeps the confirmation open until the photo is deleted', async () => {
  const {respond, deletePhoto} = await openConfirmation()
  await fireEvent.press(screen.getAllByRole('button', {name: 'Delete'})[1])
  expect(deletePhoto.mock.calls).toEqual([[{photoId: 'first'}]])
  expect(screen.getByRole('button', {name: 'Cancel'})).toBeDisabled()
  await respond()
  expect(screen.queryByRole('button', {name: 'Cancel'})).toBeNull()
})

it('closes the confirmation when another user deletes the photo', async () => {
  const {show} = await openConfirmation()
  expect(screen.getByRole('button', {name: 'Cancel'})).toBeEnabled()
  await show(photos.slice(1))
  expect(screen.queryByRole('button', {name: 'Cancel'})).toBeNull()
})
