import {render, screen} from '@testing-library/react-native'
import {Text} from 'react-native'
import {Squircle} from './Squircle'

const TestIcon = () => <Text>icon</Text>

it.each([
  ['the initials of a label', {label: 'The Hiking Club'}, 'HC'],
  ['the first letter of a Japanese label', {label: '「札幌 朝ヨガの会」第2支部'}, '札'],
  ['no initials for an article alone', {label: 'a'}, ''],
  [
    'an icon in preference to a picture',
    {Icon: TestIcon, imageUri: 'https://zorvi.example/1.jpg'},
    'icon',
  ],
  ['only the spinner while busy', {Icon: TestIcon, busy: true, label: 'Hiking'}, ''],
])('shows %s', async (_, props, text) => {
  await render(<Squircle {...props} />)
  expect(screen.root).toHaveTextContent(text)
})
