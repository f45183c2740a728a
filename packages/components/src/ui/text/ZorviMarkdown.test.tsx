import {render, screen} from '@testing-library/react-native'
import {ZorviMarkdown} from './ZorviMarkdown'

it('marks what is strong and leaves the signs of headings, lists and links alone', async () => {
  await render(<ZorviMarkdown text={'# 1 choice\n- **see** you\n\n[here](/x) or example.com'} />)
  expect(screen.getByText(/choice/)).toHaveTextContent('# 1 choice - see you')
  expect(screen.getByText(/here/)).toHaveTextContent('[here](/x) or example.com')
  expect(screen.getByText('see')).toHaveStyle({fontWeight: '500'})
  expect(screen.getByRole('link')).toHaveTextContent('example.com')
})

it('keeps code and tables readable', async () => {
  await render(<ZorviMarkdown text={'```\nlet a\n```\n\n|day|place|\n|-|-|\n|Mon|pier|'} />)
  expect(screen.getByText(/let a/)).toBeOnTheScreen()
  expect(screen.getByText(/Mon/)).toBeOnTheScreen()
})
