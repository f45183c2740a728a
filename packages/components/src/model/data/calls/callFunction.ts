type FunctionCall = {
  address: string
  data: unknown
  /** Identify the user and the app. */
  headers: () => Promise<Record<string, string>>
  /** milliseconds */
  timeout?: number
}

/** Codes for HTTP errors that the function didn't produce itself, such as those of a proxy. */
const codes: Partial<Record<number, string>> = {
  400: 'invalid-argument',
  401: 'unauthenticated',
  403: 'permission-denied',
  404: 'not-found',
  429: 'resource-exhausted',
  503: 'unavailable',
  504: 'deadline-exceeded',
}

const failure = (code: string, message: string, details?: unknown) =>
  Object.assign(new Error(message), {code, details})

const readReply = (text: string) => {
  try {
    return Object(JSON.parse(text))
  } catch {
    return {}
  }
}

const sendRequest = async ({address, data, headers}: FunctionCall, signal: AbortSignal) => {
  try {
    const response = await fetch(address, {
      body: JSON.stringify({data}),
      headers: {...(await headers()), 'Content-Type': 'application/json'},
      method: 'POST',
      signal,
    })
    return {reply: readReply(await response.text()), status: response.status}
  } catch (error) {
    throw failure('unavailable', error instanceof Error ? error.message : String(error))
  }
}

/** Calls a function with the protocol of Firebase callables, but without the SDK. */
export const callFunction = async <Result>(call: FunctionCall): Promise<{data: Result}> => {
  const abort = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      reject(failure('deadline-exceeded', 'The function took too long'))
      abort.abort()
    }, call.timeout ?? 70_000)
  })
  try {
    const {reply, status} = await Promise.race([sendRequest(call, abort.signal), limit])
    if (reply.error || status >= 300) {
      const {details, message, status: name} = Object(reply.error)
      const code = name ? String(name).toLowerCase().replaceAll('_', '-') : codes[status]
      throw failure(
        code ?? 'internal',
        String(message ?? `The back end answered ${status}`),
        details,
      )
    }
    if (!('result' in reply)) throw failure('internal', 'The response has no result')
    return {data: reply.result}
  } finally {
    clearTimeout(timer)
  }
}
