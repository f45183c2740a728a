import {splitAddresses} from './splitAddresses'

it.each([' ', '\n', ',', ';', '、', '，', '；', '\u3000', '、 '])(
  'parts addresses at "%s"',
  sign => {
    const valid = ['ada@example.com', 'ben@example.com']
    expect(splitAddresses([...valid, 'chi'].join(sign))).toEqual({invalid: ['chi'], valid})
  },
)

it('counts a mailbox once, however it is written', () => {
  const {valid} = splitAddresses('ada@example.com, Ada@Example.com')
  expect(valid).toEqual(['ada@example.com'])
})
