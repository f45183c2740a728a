import {randomUUID} from 'node:crypto'

/** Fake of signing in with Apple on an iPhone. `agrees` is false if the user cancels. */
export const createAppleAccount = () => {
  /** Each authorization code works once. */
  const codes = new Set<string>()
  const account = {
    agrees: true,
    answers: {
      requestAsync: async () => {
        if (!account.agrees)
          throw Object.assign(new Error('Canceled'), {code: 'ERR_REQUEST_CANCELED'})
        const authorizationCode = randomUUID()
        codes.add(authorizationCode)
        return {authorizationCode, identityToken: 'any', user: 'any'}
      },
    },
    isConnected: true,
    revokeToken: (code: string) => {
      if (!codes.delete(code)) throw new Error('The authorization code is invalid')
      account.isConnected = false
    },
  }
  return account
}
