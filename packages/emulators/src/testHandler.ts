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

/** The refusal that an app gets which is too old for a function. */
const outdated = {code: 'failed-precondition', details: {preconditionType: 'min-code-version'}}

/**
 * What a test may do behind the app's back. POST a JSON body to
 *
 * /test/reset      {}                                 the sample world as on the first start
 * /test/claims     {userId | phoneNumber, claims}     custom claims, seen after a token refresh
 * /test/outdated   {name, outdated: true | false}     a callable refuses this version of the app
 * /test/fault      {name, code?, message?, details?, delay?, answer?, times?, isLate?}
 *                                                     a callable ("api-fetch:groupPage") is slow,
 *                                                     fails or gives this answer, or a sign-in operation
 *                                                     ("signInWithPassword" with the code
 *                                                     "TOO_MANY_ATTEMPTS_TRY_LATER") is slow or fails;
 *                                                     a late failure loses the answer alone;
 *                                                     with the name alone it works again
 * /test/deny       {paths: ["userSettings"]}          the database refuses these; [] ends it
 * /test/billing    {days}                            all memberships as they stand in so many days:
 *                                                     trials end, new prices and renewals are charged
 * /test/remind     {kind: "dayOf" | "weekly"}       reminds everybody of their events now
 * /test/mail       {kind: "digest" | "mailchimp"}  does for every group what Sundays or nights bring
 * /test/update     {update}                           what the update check answers
 * /test/write      {"path/from/the/root": value, …}   writes as administrator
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
