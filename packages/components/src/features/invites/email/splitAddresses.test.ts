import {splitAddresses} from './splitAddresses'

it.each([' ', '\n', ',', ';', '、', '，', '；', '\u3000', '、 '])(
  'splits addresses at "%s"',
  separator => {
    const valid = ['ada@example.com', 'ben@example.com']
    expect(splitAddresses([...valid, 'chi'].join(separator))).toEqual({invalid: ['chi'], valid})
  },
)

it('removes duplicates that differ in upper and lower case', () => {
  const {valid} = splitAddresses('ada@example.com, Ada@Example.com')
  expect(valid).toEqual(['ada@example.com'])
})
