import {decodeOauthState} from './decodeOauthState'
import {encodeMetadata, encodeOauthMetadataToUrl} from './oauthMetadata'

const link =
  'https://provider.example/express/oauth/authorize?client_id=ca&state=alpha%3Ac1%3Asecret%3Aios&stripe_user[business_name]=Tea%20%26%20%E8%8C%B6%2B%23'
const draft = {communityId: 'c1', eventId: 'é1', type: 'resume-draft'}

const decode = (state: string) => {
  const logger = {logError: jest.fn(), logEvent: jest.fn()}
  return {decoded: decodeOauthState({logger, state}), logger}
}

it('adds metadata to the OAuth state without changing the rest of the URL', () => {
  expect(encodeOauthMetadataToUrl({metadata: undefined, oauthUrl: link})).toBe(link)
  const {searchParams} = new URL(encodeOauthMetadataToUrl({metadata: draft, oauthUrl: link}))
  expect(searchParams.get('stripe_user[business_name]')).toBe('Tea & 茶+#')
  const {decoded} = decode(searchParams.get('state') ?? '')
  expect(decoded).toEqual({
    build: 'alpha',
    communityId: 'c1',
    metadata: draft,
    platform: 'ios',
    secret: 'secret',
  })
})

it.each([
  ['no metadata', 'alpha:c1:secret:ios', 0],
  ['metadata in another format', 'alpha:c1:secret:ios:bm9wZQ==', 1],
  ['more parts than it should have', `alpha:c1:secret:ios:${encodeMetadata(draft)}:more`, 0],
])('decodes a state with %s, and never logs its secret', (_, state, errors) => {
  const {decoded, logger} = decode(state)
  expect(decoded.secret).toBe('secret')
  expect(logger.logError).toHaveBeenCalledTimes(errors)
  expect(logger.logEvent).toHaveBeenCalledTimes(1)
  const logged = [...logger.logError.mock.calls, ...logger.logEvent.mock.calls]
  expect(JSON.stringify(logged)).not.toContain('secret')
})
