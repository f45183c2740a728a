import {
  capitalizeWords,
  firstTwoWordsAcronym,
  NormalizeForSearch,
  StringContainsOnlyEmoji,
  titleCase,
  truncateString,
  truncateStringOnWords,
} from './textHelpers'

describe('texts', () => {
  it.each([
    ['😀😀', true],
    ['5\uFE0F\u20E3', true],
    ['😀 😀', false],
    ['\u2764\uFE0F', false],
    ['', false],
    ['5', false],
  ])('%j is emoji only: %s', (text, expected) =>
    expect(StringContainsOnlyEmoji(text)).toBe(expected),
  )

  it.each([
    [NormalizeForSearch(' Crème Brûlée '), 'creme brulee'],
    [NormalizeForSearch('Øyvind Wałęsa-Groß Þórðarson'), 'oyvind walesa-gross thordarson'],
    [NormalizeForSearch('ﾗﾝﾆﾝｸﾞ Ｃｌｕｂ'), NormalizeForSearch('らんにんぐ club')],
    [NormalizeForSearch('ランニング'), NormalizeForSearch('らんにんぐ')],
    [NormalizeForSearch('山田　花子'), '山田花子'],
    [NormalizeForSearch('박 지훈'), NormalizeForSearch('박지훈')],
    [NormalizeForSearch('O’Brien'), 'obrien'],
    [NormalizeForSearch('O´Hara-O`Neil'), 'ohara-oneil'],
    [firstTwoWordsAcronym('The Running Club'), 'RC'],
    [firstTwoWordsAcronym('Élan Vital'), 'LV'],
    [capitalizeWords('VIP seats, 5K (men)'), 'VIP Seats, 5K (Men)'],
    [titleCase('  the "OWL (and the cat'), '  The "Owl (And The Cat'],
    [titleCase("'what's' it"), "'What's' It"],
    [truncateString('hello world', 8), 'hello...'],
    [truncateString('hello world', 11), 'hello world'],
    [truncateString('helloworld!', 5), '...'],
    [truncateStringOnWords('hello world', 7), 'hello world...'],
    [truncateStringOnWords('hello world', 11), 'hello world'],
    [truncateStringOnWords('one two three', 5), 'one two...'],
  ])('returns %j', (result, expected) => expect(result).toBe(expected))
})
