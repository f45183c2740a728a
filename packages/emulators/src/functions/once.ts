import {readId, requirePerson} from './callable.ts'
import type {Call, Payload} from './callable.ts'

/**
 * Does a thing once, however often the app asks for it with the same `requestId`: whoever lost the
 * first answer gets it again.
 */
export function once<Answer>(payload: Payload, call: Call, run: () => Answer): Answer {
  if (payload.requestId === undefined) return run()
  const {userId} = requirePerson(call)
  const path = `answers/${userId}/${call.name}/${readId(payload, 'requestId')}`
  const {database} = call.world
  const known = database.read<{answer: Answer}>(path)
  if (known) return known.answer
  const answer = run()
  database.write({[path]: {answer, timestamp: Date.now()}})
  return answer
}

/** The same for what a form makes: whoever lost the first answer may have typed on since. */
export function onceAmended<Answer>(
  payload: Payload,
  call: Call,
  {amend, run}: {amend: (answer: Answer) => void; run: () => Answer},
): Answer {
  let isRepeated = true
  const answer = once(payload, call, () => {
    isRepeated = false
    return run()
  })
  if (isRepeated) amend(answer)
  return answer
}
