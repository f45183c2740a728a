import {fireEvent, render, screen} from '@testing-library/react-native'
import {UserProfilePhotoGallery} from './UserProfilePhotoGallery'

jest.mock('@/ui/media/ZorviImage', () => ({ZorviImage: () => null}))
jest.mock('./galleryPhotos', () => ({findGalleryUrls: () => ['first', 'second', 'third']}))

it('shows the same photo after the phone was turned', async () => {
  await render(<UserProfilePhotoGallery profilePhotos={{}} />)
  const layOut = (width: number) =>
    fireEvent(screen.root!, 'layout', {nativeEvent: {layout: {height: width, width}}})
  const findList = () => screen.container.queryAll(({type}) => type === 'RCTScrollView')[0]
  await layOut(400)
  const portrait = findList()
  await fireEvent.scroll(portrait, {nativeEvent: {contentOffset: {x: 800, y: 0}}})
  await layOut(700)
  expect(findList()).not.toBe(portrait)
  expect(findList()).toHaveProp('contentOffset', {x: 1400, y: 0})
})
