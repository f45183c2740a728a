import {act, fireEvent, render, screen} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Platform} from 'react-native'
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

it('shows the next photo after a deletion, also if others were added before it meanwhile', async () => {
  const isDeletable = jest.fn(() => true)
  const viewerOf = (...photoIds: string[]) => (
    <PhotoViewer
      deleteEnabled={isDeletable}
      onDismiss={jest.fn()}
      state={{photos: photoIds.map(photoId => ({photoId}))}}
      visible
    />
  )
  const {rerender} = await render(viewerOf('shown', 'next'))
  await rerender(viewerOf('added', 'shown', 'next'))
  await rerender(viewerOf('added', 'next'))
  expect(isDeletable).toHaveBeenLastCalledWith({photoId: 'next'})
})

it("Android's list doesn't scroll while two fingers zoom a photo", async () => {
  const platform = jest.replaceProperty(Platform, 'OS', 'android')
  await render(<PhotoViewer onDismiss={jest.fn()} state={{photos}} visible />)
  const findList = () => screen.container.queryAll(({type}) => type === 'RCTScrollView')[0]
  const touch = (event: string, fingers: number) =>
    fireEvent(findList(), event, {nativeEvent: {touches: Array.from({length: fingers})}})
  await touch('touchStart', 1)
  expect(findList()).toHaveProp('scrollEnabled', true)
  await touch('touchStart', 2)
  expect(findList()).toHaveProp('scrollEnabled', false)
  await touch('touchCancel', 0)
  expect(findList()).toHaveProp('scrollEnabled', true)
  platform.restore()
})
