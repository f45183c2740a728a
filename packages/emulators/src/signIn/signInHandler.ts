import {setTimeout as wait} from 'node:timers/promises'
import {deliverSignInLink} from '../functions/authFunctions.ts'
import {isRecord} from '../functions/callable.ts'
import {readBytes, readJson, redirect, sendJson, sendPage} from '../http.ts'
import type {Exchange, Handler} from '../http.ts'
import type {World} from '../World.ts'
import {refreshTokens, runSignIn, SignInError} from './signInServer.ts'

const operationPath = /^\/identitytoolkit\.googleapis\.com\/v[12]\/accounts:(\w+)$/
const codesPath = /^\/emulator\/v1\/projects\/[^/]+\/(oobCodes|verificationCodes)$/

/** The phones' clients still use an older set of paths for the same operations. */
const olderPath = /^\/www\.googleapis\.com\/identitytoolkit\/v3\/relyingparty\/(\w+)$/
const olderNames: Record<string, string> = {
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

/** What a mailed link shows when it is opened outside the app. */
function followMailLink(exchange: Exchange, world: World) {
  const {origin, url} = exchange
  const secret = url.searchParams.get('secret')
  const target = url.searchParams.get('continueUrl')
  if (url.searchParams.get('mode') === 'signIn' && secret) {
    const {error} = deliverSignInLink(
      world,
      secret,
      new URL(url.pathname + url.search, origin).href,
    )
    return error
      ? sendPage(exchange, 'This sign-in link has expired or was replaced by a newer one.', 400)
      : sendPage(exchange, 'You are signed in. Go back to the app.')
  }
  if (url.searchParams.get('mode') === 'resetPassword') {
    const newPassword = url.searchParams.get('newPassword')
    const oobCode = url.searchParams.get('oobCode')
    if (!newPassword) {
      return sendPage(exchange, 'Add &newPassword=… to this address to choose a new password.')
    }
    runSignIn('resetPassword', {body: {newPassword, oobCode}, origin, world})
    return sendPage(exchange, 'Your password was changed. Go back to the app.')
  }
  if (url.searchParams.get('mode') === 'verifyEmail') {
    runSignIn('update', {body: {oobCode: url.searchParams.get('oobCode')}, origin, world})
    return sendPage(exchange, 'Your e-mail address is verified. Go back to the app.')
  }
  if (!target || !/^https?:/.test(target)) return sendPage(exchange, 'Open this link in the app.')
  const next = new URL(target)
  for (const [key, value] of url.searchParams) next.searchParams.set(key, value)
  return redirect(exchange, next.href)
}

export const createSignInHandler =
  (world: World): Handler =>
  async exchange => {
    const {origin, path, request} = exchange
    const older = olderNames[olderPath.exec(path)?.[1] ?? '']
    const name = operationPath.exec(path)?.[1] ?? older
    try {
      if (name) {
        const fault = world.takeFault(name)
        if (fault?.delay) await wait(fault.delay)
        if (fault?.code) throw new SignInError(fault.code)
        const body = await readJson(request)
        return sendJson(
          exchange,
          runSignIn(name, {body: isRecord(body) ? body : {}, origin, world}),
        )
      }
      if (path === '/securetoken.googleapis.com/v1/token') {
        const text = (await readBytes(request)).toString()
        const form = text.startsWith('{') ? JSON.parse(text) : text
        return sendJson(exchange, refreshTokens(world, new URLSearchParams(form)))
      }
      if (path === '/emulator/action') return followMailLink(exchange, world)
    } catch (error) {
      if (!(error instanceof SignInError)) throw error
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
