import {AppSocialAuth} from './AppSocialAuth'
import {signInOnAppleDevice} from './appleSignIn'

jest.mock('./appleSignIn', () => ({signInOnAppleDevice: jest.fn()}))

it.each([
  ['由紀', '田中', '田中 由紀'],
  ['서연', '김', '김 서연'],
  ['Yuki', 'Tanaka', 'Yuki Tanaka'],
])(
  'with the given name %s and the family name %s from Apple, calls the user %s',
  async (firstName, lastName, displayName) => {
    const credential = {user: {uid: 'yuki'}} as never
    jest.mocked(signInOnAppleDevice).mockResolvedValue({credential, firstName, lastName})
    const auth = new AppSocialAuth({GOOGLE_SIGN_IN_WEB_CLIENT_ID: ''})
    expect((await auth.signInWithApple())?.user.displayName).toBe(displayName)
  },
)
