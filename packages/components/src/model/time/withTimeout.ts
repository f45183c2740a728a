export class TimeoutError extends Error {
  readonly code = 'timeout'

  constructor(milliseconds: number) {
    super(`Timeout after ${milliseconds}ms`)
    this.name = 'TimeoutError'
  }
}

/** Rejects with a TimeoutError after the given time; the operation itself continues. */
export const withTimeout = async <Result>(operation: Promise<Result>, milliseconds: number) => {
  let timer: ReturnType<typeof setTimeout> | undefined
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new TimeoutError(milliseconds)), milliseconds)
  })
  try {
    return await Promise.race([operation, limit])
  } finally {
    clearTimeout(timer)
  }
}
