import {cutText} from './cutText'

const cut = (lines: string[], numberOfLines = 2) => cutText(lines, {numberOfLines, toggleLength: 6})

it.each([
  ['a text of exactly the allowed lines stays whole', ['one ', 'two'], undefined],
  [
    'a short last line leaves room for the toggle',
    ['We hike\n', 'weekly\n', 'all'],
    'We hike weekly...',
  ],
  [
    'a full last line gives up its end',
    ['We hike on ', 'every Sunday ', 'all'],
    'We hike on every S...',
  ],
  [
    'a last line of two characters gives up the end too',
    ['We hike on\n', 'ok', 'all'],
    'We hike...',
  ],
  [
    'Japanese lines join without a blank',
    ['毎週山へ', '登ります', '来てね'],
    '毎週山へ登ります...',
  ],
  ['an emoji is never halved', ['We hike on ', 'Sunday 🥾12345', 'all'], 'We hike on Sunday ...'],
])('%s', (_, lines, expected) => expect(cut(lines)).toBe(expected))

it('knows no limit of 0 lines', () => expect(cut(['one', 'two', 'three'], 0)).toBeUndefined())
