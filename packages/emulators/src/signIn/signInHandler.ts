import {setTimeout as wait} from 'node:timers/promises'
import {isRecord, textsOf} from '../checks.ts'
import {readBody, readJson, sendJson, sendPage, sendConfirmationPage} from '../http.ts'
import type {Exchange, Handler} from '../http.ts'
import {parseJson} from '../json.ts'
import {inDeviceLanguage} from '../records/readerLanguage.ts'
import type {World} from '../World.ts'
import {deliverSignInLink} from './signInAttempts.ts'
import {refreshTokens, runSignIn, SignInError} from './signInServer.ts'

const operationPath = /^\/identitytoolkit\.googleapis\.com\/v[12]\/accounts:(\w+)$/
const codesPath = /^\/emulator\/v1\/projects\/[^/]+\/(oobCodes|verificationCodes)$/

/** The native Firebase SDKs use older paths for the same operations. */
const legacyPath = /^\/www\.googleapis\.com\/identitytoolkit\/v3\/relyingparty\/(\w+)$/
const legacyOperations: Record<string, string> = {
  createAuthUri: 'createAuthUri',
  deleteAccount: 'delete',
  emailLinkSignin: 'signInWithEmailLink',
  getAccountInfo: 'lookup',
  getOobConfirmationCode: 'sendOobCode',
  resetPassword: 'resetPassword',
  sendVerificationCode: 'sendVerificationCode',
  setAccountInfo: 'update',
  signupNewUser: 'signUp',
  verifyAssertion: 'signInWithIdp',
  verifyCustomToken: 'signInWithCustomToken',
  verifyPassword: 'signInWithPassword',
  verifyPhoneNumber: 'signInWithPhoneNumber',
}

type Text = readonly [english: string, japanese: string]

const texts = {
  choosePassword: [
    'Choose a new password for Zorvi.',
    'Zorviの新しいパスワードを入力してください。',
  ],
  expired: [
    'This link has expired, or a newer one has replaced it.',
    'このリンクは期限が切れているか、新しいリンクに置き換えられています。',
  ],
  openInApp: ['Open this link in the app.', 'このリンクはアプリで開いてください。'],
  password: ['New password', '新しいパスワード'],
  passwordChanged: [
    'Your password was changed. Go back to the app.',
    'パスワードを変更しました。アプリに戻ってください。',
  ],
  save: ['Save', '保存'],
  signIn: ['Sign in', 'ログイン'],
  signInAsked: [
    'Somebody asked to sign in to Zorvi with your e-mail address. Was it you? If not, just close the page.',
    'あなたのメールアドレスでZorviにログインしようとしています。お心当たりがない場合は、このページを閉じてください。',
  ],
  signedIn: [
    'You are signed in. Go back to the app.',
    'ログインしました。アプリに戻ってください。',
  ],
} as const satisfies Record<string, Text>

const translate = (exchange: Exchange, name: keyof typeof texts) =>
  inDeviceLanguage(exchange, texts[name])

/**
 * The page that an e-mailed link opens in a browser. It acts only when the user presses its button, because
 * mail programs fetch links to check them.
 */
async function handleMailLink(exchange: Exchange, world: World) {
  const {request, url} = exchange
  const getText = (name: keyof typeof texts) => translate(exchange, name)
  const isPressed = request.method === 'POST'
  const secret = url.searchParams.get('secret')
  const oobCode = url.searchParams.get('oobCode')
  const mode = url.searchParams.get('mode')
  if (mode === 'signIn' && secret) {
    if (!isPressed) {
      return sendConfirmationPage(exchange, {
        button: getText('signIn'),
        text: getText('signInAsked'),
      })
    }
    const link = new URL(url.pathname + url.search, world.origin).href
    const {error} = deliverSignInLink(world, secret, link)
    return error
      ? sendPage(exchange, getText('expired'), 400)
      : sendPage(exchange, getText('signedIn'))
  }
  if (mode === 'resetPassword') {
    if (!isPressed) {
      const field = {label: getText('password'), name: 'newPassword'}
      return sendConfirmationPage(exchange, {
        button: getText('save'),
        field,
        text: getText('choosePassword'),
      })
    }
    const form = new URLSearchParams(await readBody(request))
    const body = {newPassword: form.get('newPassword'), oobCode}
    runSignIn('resetPassword', {body, world})
    return sendPage(exchange, getText('passwordChanged'))
  }
  // Never redirects to the link's continue URL: an attacker who requested the e-mail could choose it, and
  // would receive the sign-in code.
  return sendPage(exchange, getText('openInApp'))
}

export const createSignInHandler =
  (world: World): Handler =>
  async exchange => {
    const {path, request} = exchange
    const legacyName = legacyOperations[legacyPath.exec(path)?.[1] ?? '']
    const name = operationPath.exec(path)?.[1] ?? legacyName
    const address = request.socket.remoteAddress
    try {
      if (name) {
        const fault = world.consumeFault(name)
        if (fault?.delay) await wait(fault.delay)
        if (fault?.code) throw new SignInError(fault.code)
        const body = await readJson(request)
        return sendJson(
          exchange,
          runSignIn(name, {
            address,
            body: isRecord(body) ? body : {},
            isJapanese: String(request.headers['x-firebase-locale']).startsWith('ja'),
            world,
          }),
        )
      }
      if (path === '/securetoken.googleapis.com/v1/token') {
        const text = await readBody(request)
        const form = text.startsWith('{') ? textsOf(parseJson(text)) : text
        return sendJson(exchange, refreshTokens(world, new URLSearchParams(form)))
      }
      if (path === '/emulator/action') return await handleMailLink(exchange, world)
    } catch (error) {
      if (!(error instanceof SignInError)) throw error
      if (path === '/emulator/action')
        return sendPage(exchange, translate(exchange, 'expired'), 400)
      return sendJson(exchange, {error: {code: 400, errors: [], message: error.message}}, 400)
    }
    if (path.endsWith('/recaptchaParams')) {
      return sendJson(exchange, {recaptchaSiteKey: 'local', recaptchaStoken: 'local'})
    }
    if (path.endsWith('/recaptchaConfig')) {
      return sendJson(exchange, {
        recaptchaEnforcementState: [],
        recaptchaKey: 'projects/local/keys/local',
      })
    }
    const codes = codesPath.exec(path)?.[1]
    if (codes === 'oobCodes') return sendJson(exchange, {oobCodes: world.accounts.mails})
    if (codes) return sendJson(exchange, {verificationCodes: world.accounts.texts})
    return false
  }
