import {setTimeout as wait} from 'node:timers/promises'
import {InvalidValueError} from '../database/values.ts'
import {isLimited} from '../limits.ts'
import {noteLanguage} from '../records/readerLanguage.ts'
import {checkWritten} from '../writtenFields.ts'
import {adminFunctions} from './adminFunctions.ts'
import {authFetchTypes, authFunctions} from './authFunctions.ts'
import {benefitCreateTypes, benefitRemoveTypes, benefitUpdateTypes} from './benefitFunctions.ts'
import {isRecord, readText, countUse} from './callable.ts'
import type {Call, Callable, Callables} from './callable.ts'
import {chatFetchTypes, chatFunctions, chatRemoveTypes} from './chatFunctions.ts'
import {contactFetchTypes, contactFunctions, contactRemoveTypes} from './contactFunctions.ts'
import {contentFunctions} from './contentFunctions.ts'
import {discoveryFetchTypes, discoveryFunctions} from './discoveryFunctions.ts'
import {eventEditingFunctions} from './eventEditing.ts'
import {eventFunctions, eventRemoveTypes} from './eventFunctions.ts'
import {eventHostFunctions, eventInviteCreateTypes, eventUpdateTypes} from './eventHostFunctions.ts'
import {eventFetchTypes, eventListFunctions} from './eventLists.ts'
import {eventPaymentCreateTypes, eventPaymentFunctions} from './eventPaymentFunctions.ts'
import {feedbackFunctions} from './feedbackFunctions.ts'
import {FunctionError, isFunctionErrorCode} from './FunctionError.ts'
import {assetCreateTypes} from './generatedAssets.ts'
import {groupFetchTypes, groupFunctions} from './groupFunctions.ts'
import {groupSettingCreateTypes, groupSettingFunctions} from './groupSettingFunctions.ts'
import {inviteeFunctions} from './inviteeFunctions.ts'
import {inviteCreateTypes, inviteFunctions} from './inviteFunctions.ts'
import {locationFunctions} from './locationFunctions.ts'
import {mediaCreateTypes, mediaFetchTypes, mediaRemoveTypes} from './mediaFunctions.ts'
import {memberBanFunctions, memberFetchTypes, memberUpdateTypes} from './memberChanges.ts'
import {memberFunctions, memberRemoveTypes} from './memberFunctions.ts'
import {
  membershipPlanCreateTypes,
  membershipPlanFunctions,
  membershipPlanUpdateTypes,
} from './membershipPlanFunctions.ts'
import {notificationFunctions} from './notificationFunctions.ts'
import {paidMembershipFunctions} from './paidMembershipFunctions.ts'
import {paymentFunctions} from './paymentFunctions.ts'
import {payoutFunctions} from './payoutFunctions.ts'
import {pollCreateTypes, pollFetchTypes, pollRemoveTypes, pollUpdateTypes} from './pollFunctions.ts'
import {reactionCreateTypes, reactionRemoveTypes} from './reactionFunctions.ts'
import {roleCreateTypes, roleRemoveTypes, roleUpdateTypes} from './roleFunctions.ts'
import {blockCreateTypes, blockRemoveTypes, safetyFunctions} from './safetyFunctions.ts'
import {suggestionCreateTypes} from './suggestions.ts'
import {userFunctions, userUpdateTypes} from './userFunctions.ts'
import {waiverFunctions} from './waiverFunctions.ts'

/** Each area adds its callables here. */
const named: Callables = {
  ...adminFunctions,
  ...authFunctions,
  ...chatFunctions,
  ...contactFunctions,
  ...contentFunctions,
  ...eventEditingFunctions,
  ...eventFunctions,
  ...eventHostFunctions,
  ...eventListFunctions,
  ...eventPaymentFunctions,
  ...discoveryFunctions,
  ...groupFunctions,
  ...groupSettingFunctions,
  ...inviteeFunctions,
  ...inviteFunctions,
  ...locationFunctions,
  ...memberBanFunctions,
  ...memberFunctions,
  ...membershipPlanFunctions,
  ...notificationFunctions,
  ...paidMembershipFunctions,
  ...paymentFunctions,
  ...payoutFunctions,
  ...safetyFunctions,
  ...feedbackFunctions,
  ...userFunctions,
  ...waiverFunctions,
}

/** The four that serve many kinds of record, each by the payload's "type". */
const byType: Readonly<Record<string, Callables>> = {
  'api-create': {
    ...assetCreateTypes,
    ...benefitCreateTypes,
    ...blockCreateTypes,
    ...eventInviteCreateTypes,
    ...eventPaymentCreateTypes,
    ...groupSettingCreateTypes,
    ...inviteCreateTypes,
    ...mediaCreateTypes,
    ...membershipPlanCreateTypes,
    ...pollCreateTypes,
    ...reactionCreateTypes,
    ...roleCreateTypes,
    ...suggestionCreateTypes,
  },
  'api-fetch': {
    ...authFetchTypes,
    ...chatFetchTypes,
    ...contactFetchTypes,
    ...discoveryFetchTypes,
    ...eventFetchTypes,
    ...groupFetchTypes,
    ...mediaFetchTypes,
    ...memberFetchTypes,
    ...pollFetchTypes,
  },
  'api-remove': {
    ...benefitRemoveTypes,
    ...blockRemoveTypes,
    ...chatRemoveTypes,
    ...contactRemoveTypes,
    ...eventRemoveTypes,
    ...mediaRemoveTypes,
    ...memberRemoveTypes,
    ...pollRemoveTypes,
    ...reactionRemoveTypes,
    ...roleRemoveTypes,
  },
  'api-update': {
    ...benefitUpdateTypes,
    ...eventUpdateTypes,
    ...memberUpdateTypes,
    ...membershipPlanUpdateTypes,
    ...pollUpdateTypes,
    ...roleUpdateTypes,
    ...userUpdateTypes,
  },
}

const find = (functions: Callables, name: string): Callable | undefined =>
  Object.hasOwn(functions, name) ? functions[name] : undefined

export async function runFunction(
  name: string,
  body: unknown,
  services: Omit<Call, 'app'>,
): Promise<unknown> {
  const data = isRecord(body) && isRecord(body.data) ? body.data : {}
  const {__context: app, ...payload} = data
  const isGeneric = Object.hasOwn(byType, name)
  if (payload.warmUp === true && (isGeneric || find(named, name))) return null

  const type = readText(payload, 'type')
  const fullName = isGeneric ? `${name}:${type}` : name
  const {world} = services
  const fault = world.takeFault(fullName) ?? (isGeneric ? world.takeFault(name) : null)
  if (fault?.delay) await wait(fault.delay)
  const fail = () => {
    if (fault && isFunctionErrorCode(fault.code)) {
      throw new FunctionError(fault.code, fault.message ?? 'Refused by a test', fault.details)
    }
  }
  if (!fault?.isLate) fail()

  if (fault?.answer !== undefined) return fault.answer

  const run = find(byType[name] ?? named, isGeneric ? type : name)
  if (!run) {
    world.print(`Unknown function "${fullName}"`)
    throw new FunctionError('not-found', `There is no function "${fullName}"`)
  }
  const call = {...services, app: isRecord(app) ? app : {}}
  const {person} = services
  if (person && !person.isAnonymous) {
    noteLanguage(world.database, person.userId, readText(call.app, 'locale'))
  }
  try {
    checkWritten(data, '')
    if (isLimited(fullName)) countUse(call, fullName)
    const answer = (await run(payload, call)) ?? null
    fail()
    return answer
  } catch (error) {
    if (error instanceof FunctionError) {
      const who = services.person?.userId ?? 'nobody signed in'
      world.print(`Refused call: ${who}, ${fullName}: ${error.message}`)
      throw error
    }
    if (error instanceof InvalidValueError) {
      throw new FunctionError('invalid-argument', error.message)
    }
    console.error(`The function "${fullName}" failed`, error)
    throw new FunctionError('internal', 'Internal error')
  }
}
