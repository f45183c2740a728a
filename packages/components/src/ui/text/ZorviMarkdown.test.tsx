import {render, screen} from '@testing-library/react-native'
import {ZorviMarkdown} from './ZorviMarkdown'

it('formats bold text, but shows headings, lists and links as typed', async () => {
  await render(<ZorviMarkdown text={'# 1 choice\n- **see** you\n\n[here](/x) or example.com'} />)
  expect(screen.getByText(/choice/)).toHaveTextContent('# 1 choice - see you')
  expect(screen.getByText(/here/)).toHaveTextContent('[here](/x) or example.com')
  expect(screen.getByText('see')).toHaveStyle({fontWeight: '500'})
  expect(screen.getByRole('link')).toHaveTextContent('example.com')
})

it('renders code and tables as readable text', async () => {
  await render(<ZorviMarkdown text={'```\nlet a\n```\n\n|day|place|\n|-|-|\n|Mon|pier|'} />)
  expect(screen.getByText(/let a/)).toBeOnTheScreen()
  expect(screen.getByText(/Mon/)).toBeOnTheScreen()
})
