const requestTimeout = 10_000

/** Posts JSON to a web service and returns the JSON response. */
export const postJson = async (
  address: string,
  body: Record<string, unknown>,
  headers?: Record<string, string>,
): Promise<Record<string, unknown>> => {
  const abort = new AbortController()
  const timer = setTimeout(() => abort.abort(), requestTimeout)
  try {
    const response = await fetch(address, {
      body: JSON.stringify(body),
      headers: {...headers, 'Content-Type': 'application/json'},
      method: 'POST',
      signal: abort.signal,
    })
    if (!response.ok) throw new Error(`The service answered ${response.status}`)
    const reply: unknown = await response.json()
    return Object(reply)
  } finally {
    clearTimeout(timer)
  }
}
