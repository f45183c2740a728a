import {isDeepStrictEqual} from 'node:util'
import {findStoredResponse, storeResponse} from '../storedResponses.ts'
import type {World} from '../World.ts'
import {readId, requirePerson} from './callable.ts'
import type {Call, Payload} from './callable.ts'

/** Responses of calls that are still running, by user and request id. */
const pendingAnswers = new WeakMap<World, Map<string, Promise<unknown>>>()

/**
 * The app sends each call with a unique request id, which stays the same when it retries after a lost
 * response. A repeated call returns the first response without running again.
 */
export function runIdempotently(call: Call, run: () => unknown): unknown {
  const {app, person, world} = call
  if (!person || app.requestId === undefined) return run()
  const name = `${person.userId}/${readId(app, 'requestId')}`
  const storedResponse = findStoredResponse(world, name)
  if (storedResponse) return storedResponse.answer
  const pendingInWorld = pendingAnswers.get(world) ?? new Map<string, Promise<unknown>>()
  pendingAnswers.set(world, pendingInWorld)
  const pending = pendingInWorld.get(name)
  if (pending) return pending

  const answer = run()
  if (answer instanceof Promise) {
    const stored = answer
      .then(value => {
        storeResponse(world, name, {answer: value})
        return value
      })
      .finally(() => pendingInWorld.delete(name))
    pendingInWorld.set(name, stored)
    return stored
  }
  // Read-only calls can safely run again. Deleted accounts leave no stored responses.
  if (world.journal.hasChanges && !world.accounts.isSignedOut(person)) {
    storeResponse(world, name, {answer})
  }
  return answer
}

/**
 * Creates one record per form, even if the form is sent repeatedly. Its `requestId` stays the same while
 * the form is open, and a retry gets the first response.
 */
export function createOnce<Answer>(payload: Payload, call: Call, run: () => Answer): Answer {
  return createOnceOrAmend(payload, call, {amend: () => undefined, run})
}

/**
 * Like `createOnce`, but if the user has edited the form before the retry, `amend` updates the record.
 */
export function createOnceOrAmend<Answer>(
  payload: Payload,
  call: Call,
  {amend, run}: {amend: (answer: Answer, previousPayload: Payload) => void; run: () => Answer},
): Answer {
  if (payload.requestId === undefined) return run()
  const {userId} = requirePerson(call)
  const name = `${userId}/${call.name}/${readId(payload, 'requestId')}`
  const storedResponse = findStoredResponse<Answer>(call.world, name)
  if (!storedResponse) {
    const answer = run()
    storeResponse(call.world, name, {answer, asked: payload})
    return answer
  }
  if (!isDeepStrictEqual(storedResponse.asked, payload)) {
    amend(storedResponse.answer, storedResponse.asked ?? {})
    storeResponse(call.world, name, {answer: storedResponse.answer, asked: payload})
  }
  return storedResponse.answer
}
