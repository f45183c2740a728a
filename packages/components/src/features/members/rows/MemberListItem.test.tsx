import {configureStore} from '@reduxjs/toolkit'
import {fireEvent, render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {rootReducer} from '@/model/root/rootReducer'
import {CurrentUserCard} from '../directory/CurrentUserCard'
import {MemberListItem} from './MemberListItem'

it('opens the pressed member, both from the user’s own card and from the list', async () => {
  const opened: string[] = []
  const open = (_: string, bucket: string) => opened.push(bucket)
  await render(
    <Provider store={configureStore({reducer: rootReducer})}>
      <CurrentUserCard onPress={open} />
      <MemberListItem
        communityMember={{fullName: 'Ann'}}
        memberBucket="all"
        onPress={open}
        userId="ann"
      />
    </Provider>,
  )
  for (const [index, row] of screen.getAllByRole('button').entries()) {
    await fireEvent.press(row, {nativeEvent: {pageX: 100, pageY: 100 * (index + 1)}})
  }
  expect(opened).toEqual(['self', 'all'])
})
