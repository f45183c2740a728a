import {setTimeout as wait} from 'node:timers/promises'
import type {
  NamedCallable,
  RecordCallable,
  RecordKinds,
} from '../../../components/src/model/data/calls/callableNames.ts'
import {isRecord} from '../checks.ts'
import {InvalidValueError} from '../database/values.ts'
import {FunctionError, isFunctionErrorCode} from '../FunctionError.ts'
import {isLimited} from '../limits.ts'
import {recordLanguage} from '../records/readerLanguage.ts'
import {validateFields} from '../validateFields.ts'
import {authFetchTypes, authFunctions} from './authFunctions.ts'
import {benefitCreateTypes, benefitRemoveTypes, benefitUpdateTypes} from './benefitFunctions.ts'
import {readText, enforceLimit} from './callable.ts'
import type {Call, Callable, Callables} from './callable.ts'
import {chatFetchTypes, chatFunctions, chatRemoveTypes} from './chat/chatFunctions.ts'
import {
  pollCreateTypes,
  pollFetchTypes,
  pollRemoveTypes,
  pollUpdateTypes,
} from './chat/pollFunctions.ts'
import {reactionCreateTypes, reactionRemoveTypes} from './chat/reactionFunctions.ts'
import {contactFetchTypes, contactFunctions, contactRemoveTypes} from './contactFunctions.ts'
import {contentFunctions} from './contentFunctions.ts'
import {eventEditingFunctions} from './events/eventEditing.ts'
import {eventFunctions, eventRemoveTypes} from './events/eventFunctions.ts'
import {
  eventHostFunctions,
  eventInviteCreateTypes,
  eventUpdateTypes,
} from './events/eventHostFunctions.ts'
import {eventFetchTypes, eventListFunctions} from './events/eventLists.ts'
import {eventPaymentCreateTypes, eventPaymentFunctions} from './events/eventPaymentFunctions.ts'
import {assetCreateTypes} from './events/generatedAssets.ts'
import {feedbackFunctions} from './feedbackFunctions.ts'
import {adminFunctions} from './groups/adminFunctions.ts'
import {discoveryFetchTypes, discoveryFunctions} from './groups/discoveryFunctions.ts'
import {groupFetchTypes, groupFunctions} from './groups/groupFunctions.ts'
import {groupSettingCreateTypes, groupSettingFunctions} from './groups/groupSettingFunctions.ts'
import {roleCreateTypes, roleRemoveTypes, roleUpdateTypes} from './groups/roleFunctions.ts'
import {locationFunctions} from './locationFunctions.ts'
import {mediaCreateTypes, mediaFetchTypes, mediaRemoveTypes} from './mediaFunctions.ts'
import {inviteeFunctions} from './members/inviteeFunctions.ts'
import {inviteCreateTypes, inviteFunctions} from './members/inviteFunctions.ts'
import {memberBanFunctions, memberFetchTypes, memberUpdateTypes} from './members/memberChanges.ts'
import {memberFunctions, memberRemoveTypes} from './members/memberFunctions.ts'
import {notificationFunctions} from './notificationFunctions.ts'
import {runIdempotently} from './idempotency.ts'
import {
  membershipPlanCreateTypes,
  membershipPlanFunctions,
  membershipPlanUpdateTypes,
} from './payments/membershipPlanFunctions.ts'
import {paidMembershipFunctions} from './payments/paidMembershipFunctions.ts'
import {paymentFunctions} from './payments/paymentFunctions.ts'
import {payoutFunctions} from './payments/payoutFunctions.ts'
import {blockCreateTypes, blockRemoveTypes, safetyFunctions} from './safetyFunctions.ts'
import {suggestionCreateTypes} from './suggestions.ts'
import {userFunctions, userUpdateTypes} from './userFunctions.ts'
import {waiverFunctions} from './waiverFunctions.ts'

/** All callables. Each area exports its own. */
const named: Record<NamedCallable, Callable> = {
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

/** Callables that serve many record types. The payload's "type" selects one. */
const byType: {[Name in RecordCallable]: Record<RecordKinds[Name], Callable>} = {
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

const isRecordCallable = (name: string): name is RecordCallable => Object.hasOwn(byType, name)

const findCallable = (functions: Callables, name: string): Callable | undefined =>
  Object.hasOwn(functions, name) ? functions[name] : undefined

export async function runFunction(
  name: string,
  body: unknown,
  services: Omit<Call, 'app' | 'baseValues' | 'name'>,
): Promise<unknown> {
  const data = isRecord(body) && isRecord(body.data) ? body.data : {}
  const {__context: app, asRead: baseValues, ...payload} = data
  const kinds = isRecordCallable(name) ? byType[name] : null
  if (payload.warmUp === true && (kinds || findCallable(named, name))) return null

  const type = readText(payload, 'type')
  const fullName = kinds ? `${name}:${type}` : name
  const {world} = services
  const fault = world.consumeFault(fullName) ?? (kinds ? world.consumeFault(name) : null)
  if (fault?.delay) await wait(fault.delay)
  const fail = () => {
    if (fault && isFunctionErrorCode(fault.code)) {
      throw new FunctionError(fault.code, fault.message ?? 'Refused by a test', fault.details)
    }
  }
  if (!fault?.isLate) fail()

  if (fault?.answer !== undefined) return fault.answer

  const run = kinds ? findCallable(kinds, type) : findCallable(named, name)
  if (!run) {
    world.print(`Unknown function "${fullName}"`)
    throw new FunctionError('not-found', `There is no function "${fullName}"`)
  }
  const call = {...services, app: isRecord(app) ? app : {}, baseValues, name: fullName}
  const {person} = services
  // The user may have deleted their account since sending the call, which would partly recreate it.
  if (person && world.accounts.isSignedOut(person)) {
    throw new FunctionError('unauthenticated', 'The caller has signed out')
  }
  if (person && !person.isAnonymous) {
    const isFetching = name.includes('-fetch')
    recordLanguage(world.database, person.userId, readText(call.app, 'locale'), {isFetching})
  }
  try {
    validateFields({...payload, app}, '')
    const running = world.journal.runTransaction(
      () =>
        runIdempotently(call, () => {
          if (isLimited(fullName)) enforceLimit(call, fullName)
          return run(payload, call)
        }),
      person?.userId,
    )
    const answer = (await running) ?? null
    fail()
    return answer
  } catch (error) {
    if (error instanceof FunctionError) {
      const who = services.person?.userId ?? 'nobody signed in'
      world.print(`Refused call: ${who}, ${fullName}: ${error.message}`)
      throw error
    }
    if (error instanceof InvalidValueError) {
      throw new FunctionError('invalid-argument', error.message, {field: error.field})
    }
    console.error(`The function "${fullName}" failed`, error)
    throw new FunctionError('internal', 'Internal error')
  }
}
