type FunctionCall = {
  address: string
  data: unknown
  /** Identify the user and the app. */
  headers: () => Promise<Record<string, string>>
  /** milliseconds */
  timeout?: number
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
      // Without a name, the error isn't the function's own but that of a proxy, which decides nothing.
      const {details, message, status: name = 'UNAVAILABLE'} = Object(reply.error)
      throw failure(
        String(name).toLowerCase().replaceAll('_', '-'),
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
