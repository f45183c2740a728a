import {withoutSecrets} from './withoutSecrets'

const link = 'https://auth.zorvi.example/in?mode=signIn'

it.each([
  ['a sign-in link', {url: `${link}&oobCode=ABC1&lang=en`}, 'ABC1'],
  ['a link with a token', {url: `${link}&idToken=ABC1`}, 'ABC1'],
  ['a link with a code', {deepLink: 'zorvi:///login?code=ABC1'}, 'ABC1'],
  ['a link to a code’s screen', {url: '/verify/code?country=US&verificationId=ABC1'}, 'ABC1'],
  [
    'a link inside a link',
    {url: `https://x.example/?link=${encodeURIComponent(`${link}&secret=ABC1&a=b`)}&c=d`},
    'ABC1',
  ],
  [
    'a link inside a link inside a link',
    {url: encodeURIComponent(encodeURIComponent(`${link}&state=ABC1&a=b`))},
    'ABC1',
  ],
  ['an address in a link', {error: `Error: no page for ${link}#email=jo@x.example`}, 'jo@x'],
  ['the address that a visitor signs in with', {email: 'jo@x.example'}, 'jo@x'],
  ['a search for a GIF', {url: 'https://gifs.example/search?api_key=k&q=ABC1&limit=10'}, 'ABC1'],
  ['a password', {newPassword: 'ABC1'}, 'ABC1'],
  ['a password in a link', {deepLink: 'zorvi-alpha://signin?password=ABC1&a=b'}, 'ABC1'],
  ['a code', {code: '123456'}, '123456'],
  ['a code as a number', {code: 123456}, '123456'],
  ['a failed action', {payload: '{"message":{"id":"m1","text":"See \\"you\\" ABC1"}}'}, 'ABC1'],
  ['a breadcrumb', {data: {arguments: ['seen', `${link}&oobCode=ABC1`]}}, 'ABC1'],
])('removes the secret from %s', (_, value, secret) => {
  const sent = JSON.stringify(withoutSecrets(value))
  expect(sent).not.toContain(secret)
  expect(sent).toContain('[hidden]')
})

it('keeps everything else', () => {
  const properties = {
    code: 'auth/invalid-email',
    count: 3,
    error: 'Error: timeout after 20 s, code=ETIMEDOUT',
    ids: ['g1', 'g2'],
    memberOrder: null,
    payload: '{"messageId":"m1"}',
    secret: true,
    state: 'sent',
    text: 'A new feature',
    url: `${link}&status=open`,
  }
  expect(withoutSecrets(properties)).toEqual(properties)
})
