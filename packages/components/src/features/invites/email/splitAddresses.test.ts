import {splitAddresses} from './splitAddresses'

it.each([' ', '\n', ',', ';', '、', '，', '；', '\u3000', '、 '])(
  'splits addresses at "%s"',
  separator => {
    const valid = ['ada@example.com', 'ben@example.com']
    expect(splitAddresses([...valid, 'chi'].join(separator))).toEqual({invalid: ['chi'], valid})
  },
)

it('ignores the names that mail programs add', () => {
  const text = `"Lee, Ada" <ada@example.com>, Ben <ben@example>; 'chi@old.example' <chi@example.com>; Ray, Dr.Dan Lee <dan@example.com>, eve.example.com`
  expect(splitAddresses(text)).toEqual({
    invalid: ['ben@example', 'eve.example.com'],
    valid: ['ada@example.com', 'chi@example.com', 'dan@example.com'],
  })
})

it('ignores the other columns of a spreadsheet', () => {
  const text = 'Name\tE-mail\tSince\nBen Ng\tben@example.com\t12.03.2019\nChi\tchi@example\t'
  expect(splitAddresses(text)).toEqual({invalid: ['chi@example'], valid: ['ben@example.com']})
  expect(splitAddresses('Ben\t5550101')).toEqual({invalid: ['Ben', '5550101'], valid: []})
})

it.each([
  'mailto:ada@example.com',
  'Ada <mailto:ada@example.com>',
  '(ada@example.com).',
  '\u200bada＠example.com',
])('reads the address in %s', text =>
  expect(splitAddresses(text)).toEqual({invalid: [], valid: ['ada@example.com']}),
)

it('removes duplicates that differ in upper and lower case', () => {
  const {valid} = splitAddresses('ada@example.com, Ada@Example.com')
  expect(valid).toEqual(['ada@example.com'])
})
