import {isRecord} from './checks.ts'
import {toPath} from './database/Database.ts'
import {DAY} from './durations.ts'
import {readText} from './functions/callable.ts'
import {readJson, sendJson} from './http.ts'
import type {Handler} from './http.ts'
import {transferMembers} from './mailing/mailchimp.ts'
import {sendDigest} from './mailing/weeklyDigest.ts'
import {sendReminders} from './notifications/reminders.ts'
import {processDueMemberships} from './payments/processMemberships.ts'
import type {World} from './World.ts'
import {addSamples} from './samples/addSamples.ts'

/** The error that tells the app to update. */
const outdated = {code: 'failed-precondition', details: {preconditionType: 'min-code-version'}}

/**
 * Endpoints for tests. POST a JSON body to
 *
 * /test/reset      {}                                 restores the sample data
 * /test/claims     {userId | phoneNumber, claims}     sets custom claims, which the next ID token has
 * /test/outdated   {name, outdated: true | false}     a callable requires a newer app
 * /test/fault      {name, code?, message?, details?, delay?, answer?, times?, isLate?}
 *                                                     makes a callable ("api-fetch:groupPage") slow, fail
 *                                                     or return `answer`, or a sign-in operation
 *                                                     ("signInWithPassword" with the code
 *                                                     "TOO_MANY_ATTEMPTS_TRY_LATER") slow or fail;
 *                                                     with `isLate`, the callable runs before it fails;
 *                                                     the name alone removes the fault
 * /test/deny       {paths: ["userSettings"]}          denies access to these paths; [] allows it again
 * /test/billing    {days}                             processes memberships as if `days` had passed:
 *                                                     trials end, new prices and renewals are charged
 * /test/remind     {kind: "dayOf" | "weekly"}         sends event reminders now
 * /test/mail       {kind: "digest" | "mailchimp"}     sends the weekly digests, or updates Mailchimp
 * /test/update     {update}                           sets the response of the app's update check
 * /test/write      {"path/from/the/root": value, …}   writes without access rules
 * /test/read       {path}                             → {value}
 */
export const createTestHandler =
  (world: World): Handler =>
  async exchange => {
    const {path, request} = exchange
    if (!path.startsWith('/test/') || request.method !== 'POST') return false
    const json = await readJson(request)
    const body = isRecord(json) ? json : {}
    const name = readText(body, 'name')
    switch (path) {
      case '/test/reset':
        addSamples(world)
        return sendJson(exchange, {})
      case '/test/claims': {
        const account =
          world.accounts.get(readText(body, 'userId')) ??
          world.accounts.findByPhoneNumber(readText(body, 'phoneNumber'))
        if (!account) return sendJson(exchange, {error: 'There is no such person'}, 404)
        world.accounts.update(account, {claims: isRecord(body.claims) ? body.claims : {}})
        return sendJson(exchange, {userId: account.userId})
      }
      case '/test/outdated':
        if (body.outdated === false) world.faults.delete(name)
        else world.faults.set(name, outdated)
        return sendJson(exchange, {})
      case '/test/fault': {
        const {answer, delay, details, times} = body
        const code = readText(body, 'code')
        if (code === '' && !delay && answer === undefined) world.faults.delete(name)
        else {
          world.faults.set(name, {
            answer,
            code,
            delay: typeof delay === 'number' ? delay : undefined,
            details,
            isLate: body.isLate === true,
            message: readText(body, 'message') || undefined,
            times: typeof times === 'number' ? times : undefined,
          })
        }
        return sendJson(exchange, {})
      }
      case '/test/deny':
        world.deny(
          Array.isArray(body.paths) ? body.paths.map(denied => toPath(String(denied))) : [],
        )
        return sendJson(exchange, {})
      case '/test/billing': {
        const days = typeof body.days === 'number' ? body.days : 0
        world.journal.runTransaction(() => processDueMemberships(world, Date.now() + days * DAY))
        return sendJson(exchange, {})
      }
      case '/test/remind':
        sendReminders(world, readText(body, 'kind') === 'weekly' ? 'weekly' : 'dayOf')
        return sendJson(exchange, {})
      case '/test/mail':
        for (const groupId of Object.keys(world.database.read<object>('communities') ?? {})) {
          if (readText(body, 'kind') === 'digest') sendDigest(world, groupId)
          else await transferMembers(world, groupId)
        }
        return sendJson(exchange, {})
      case '/test/update':
        world.pendingUpdate = body.update ?? null
        return sendJson(exchange, {})
      case '/test/write':
        world.database.write(body)
        return sendJson(exchange, {})
      case '/test/read':
        return sendJson(exchange, {value: world.database.read(readText(body, 'path'))})
      default:
        return false
    }
  }
