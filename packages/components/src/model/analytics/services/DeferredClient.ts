/**
 * Wraps a client that is loaded after the first screen. Calls are queued until then, and dropped if
 * the client fails to load.
 */
export class DeferredClient<Client> {
  private client: Client | null = null
  private isConnecting = false
  private queue: ((client: Client) => void)[] | null = []

  call(action: (client: Client) => void) {
    if (this.client) run(action, this.client)
    else this.queue?.push(action)
  }

  async connect(open: () => Promise<Client | null>) {
    if (this.isConnecting) return
    this.isConnecting = true
    const client = await open().catch(() => null)
    const calls = this.queue ?? []
    this.client = client
    this.queue = null
    if (client) for (const action of calls) run(action, client)
  }
}

/** Errors of the client never reach the code that logs. */
const run = <Client>(action: (client: Client) => void, client: Client) => {
  try {
    action(client)
  } catch {
    // The service misses this call.
  }
}
