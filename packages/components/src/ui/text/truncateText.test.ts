import {truncateText} from './truncateText'

const cut = (lines: string[], numberOfLines = 2) =>
  truncateText(lines, {numberOfLines, toggleLength: 6})

it.each([
  ["doesn't cut a text that has exactly the allowed number of lines", ['one ', 'two'], undefined],
  [
    'puts the toggle after a short last line',
    ['We hike\n', 'weekly\n', 'all'],
    'We hike\nweekly...',
  ],
  ['puts the toggle above a blank line', ['Bring\n', '\n', '• water\n'], 'Bring...'],
  ['shortens a full last line', ['We hike on ', 'every Sunday ', 'all'], 'We hike on every S...'],
  ['shortens a last line of two characters', ['We hike on\n', 'ok', 'all'], 'We hike...'],
  [
    'joins Japanese lines without a space',
    ['毎週山へ', '登ります', '来てね'],
    '毎週山へ登ります...',
  ],
  ['keeps line breaks', ['■持ち物\n', '水とタオル', '帽子'], '■持ち物\n水とタオル...'],
  ["doesn't split an emoji", ['We hike on ', 'Sunday 🥾12345', 'all'], 'We hike on Sunday ...'],
])('%s', (_, lines, expected) => expect(cut(lines)).toBe(expected))

it("doesn't limit the text if numberOfLines is 0", () =>
  expect(cut(['one', 'two', 'three'], 0)).toBeUndefined())
