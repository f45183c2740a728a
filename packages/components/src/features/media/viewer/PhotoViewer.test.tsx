import {act, fireEvent, render, screen} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {PhotoViewer} from './PhotoViewer'

type Window = {children: ReactNode; visible: boolean}
const mockWindow = ({children, visible}: Window) => visible && children
jest.mock('@/ui/layout/header/MobileHeader', () => ({
  MobileHeader: ({right}: {right: ReactNode}) => right,
}))
jest.mock('@/ui/overlays/NativeModal', () => ({
  NativeModal: (props: Window) => mockWindow(props),
}))
jest.mock('@/ui/overlays/menus/ZorviContextualMenu', () => ({
  ZorviContextualMenu: (props: Window) => mockWindow(props),
}))
jest.mock('./PhotoPage', () => ({PhotoPage: () => null}))

// The list of pages draws more of them a moment later.
beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

const photos = [{photoId: 'asked'}, {photoId: 'next'}]

const ask = async () => {
  let answer = () => {}
  const deletePhoto = jest.fn(() => new Promise<void>(resolve => (answer = resolve)))
  const draw = (shown: typeof photos) => (
    <PhotoViewer
      deleteEnabled
      onDelete={deletePhoto}
      onDismiss={jest.fn()}
      state={{photos: shown}}
      visible
    />
  )
  const {rerender} = await render(draw(photos))
  await fireEvent.press(screen.getByRole('button', {name: 'Delete'}))
  return {
    answer: () => act(async () => answer()),
    deletePhoto,
    show: (shown: typeof photos) => rerender(draw(shown)),
  }
}

it('asks until the answer about the photo has come', async () => {
  const {answer, deletePhoto} = await ask()
  await fireEvent.press(screen.getAllByRole('button', {name: 'Delete'})[1])
  expect(deletePhoto.mock.calls).toEqual([[{photoId: 'asked'}]])
  expect(screen.getByRole('button', {name: 'Cancel'})).toBeDisabled()
  await answer()
  expect(screen.queryByRole('button', {name: 'Cancel'})).toBeNull()
})

it('asks nothing about the next photo when somebody else has deleted this one', async () => {
  const {show} = await ask()
  expect(screen.getByRole('button', {name: 'Cancel'})).toBeEnabled()
  await show(photos.slice(1))
  expect(screen.queryByRole('button', {name: 'Cancel'})).toBeNull()
})
