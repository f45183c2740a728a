/** Signs a user in at the local back end, and returns the localStorage entry that Firebase would create. */
export const signInByPhone = async (phoneNumber: string, authPort = 9099) => {
  const post = async (operation: string, body: object) => {
    const address = `http://localhost:${authPort}/identitytoolkit.googleapis.com/v1/accounts:${operation}?key=local`
    const response = await fetch(address, {
      body: JSON.stringify(body),
      headers: {'Content-Type': 'application/json'},
      method: 'POST',
    })
    const reply = await response.json()
    if (!response.ok) throw new Error(`${operation} failed: ${JSON.stringify(reply)}`)
    return reply
  }
  const {sessionInfo} = await post('sendVerificationCode', {phoneNumber})
  const tokens = await post('signInWithPhoneNumber', {code: '123456', sessionInfo})
  const {
    users: [user],
  } = await post('lookup', {idToken: tokens.idToken})
  return {
    key: 'firebase:authUser:local:[DEFAULT]',
    value: JSON.stringify({
      apiKey: 'local',
      appName: '[DEFAULT]',
      createdAt: user.createdAt,
      emailVerified: Boolean(user.emailVerified),
      isAnonymous: false,
      lastLoginAt: user.lastLoginAt,
      phoneNumber,
      providerData: user.providerUserInfo.map((provider: {rawId: string}) => ({
        ...provider,
        uid: provider.rawId,
      })),
      stsTokenManager: {
        accessToken: tokens.idToken,
        expirationTime: Date.now() + 3_600_000,
        refreshToken: tokens.refreshToken,
      },
      uid: tokens.localId,
    }),
  }
}
