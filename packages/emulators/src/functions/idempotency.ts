import {isDeepStrictEqual} from 'node:util'
import {findStoredResponse, storeResponse} from '../storedResponses.ts'
import type {World} from '../World.ts'
import {readId, requirePerson} from './callable.ts'
import type {Call, Payload} from './callable.ts'

/** Answers that are being worked on, by where they will stand. */
const awaited = new WeakMap<World, Map<string, Promise<unknown>>>()

/**
 * Every call that the app makes has an id, which stays when it is sent again because its answer got lost:
 * it gets the first answer, and does nothing, whatever others have done since.
 */
export function runIdempotently(call: Call, run: () => unknown): unknown {
  const {app, person, world} = call
  if (!person || app.requestId === undefined) return run()
  const name = `${person.userId}/${readId(app, 'requestId')}`
  const known = findStoredResponse(world, name)
  if (known) return known.answer
  const ofWorld = awaited.get(world) ?? new Map<string, Promise<unknown>>()
  awaited.set(world, ofWorld)
  const running = ofWorld.get(name)
  if (running) return running

  const answer = run()
  if (answer instanceof Promise) {
    const kept = answer
      .then(value => {
        storeResponse(world, name, {answer: value})
        return value
      })
      .finally(() => ofWorld.delete(name))
    ofWorld.set(name, kept)
    return kept
  }
  // What only reads may answer anew. Whoever has deleted their account leaves nothing behind.
  if (world.journal.hasChanges && !world.accounts.isSignedOut(person)) {
    storeResponse(world, name, {answer})
  }
  return answer
}

/**
 * Makes one thing of one form, however often that is sent: its `requestId` stays while the form is open,
 * and whoever lost the first answer gets it again.
 */
export function createOnce<Answer>(payload: Payload, call: Call, run: () => Answer): Answer {
  return createOnceOrAmend(payload, call, {amend: () => undefined, run})
}

/** The same where the form may have been typed on since: `asked` is what it held at first. */
export function createOnceOrAmend<Answer>(
  payload: Payload,
  call: Call,
  {amend, run}: {amend: (answer: Answer, asked: Payload) => void; run: () => Answer},
): Answer {
  if (payload.requestId === undefined) return run()
  const {userId} = requirePerson(call)
  const name = `${userId}/${call.name}/${readId(payload, 'requestId')}`
  const known = findStoredResponse<Answer>(call.world, name)
  if (!known) {
    const answer = run()
    storeResponse(call.world, name, {answer, asked: payload})
    return answer
  }
  if (!isDeepStrictEqual(known.asked, payload)) {
    amend(known.answer, known.asked ?? {})
    storeResponse(call.world, name, {answer: known.answer, asked: payload})
  }
  return known.answer
}
