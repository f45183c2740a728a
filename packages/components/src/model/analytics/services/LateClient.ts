/**
 * A service's client that is loaded after the first screen. Calls wait for it in their order; when
 * there turns out to be no client, they go nowhere.
 */
export class DeferredClient<Client> {
  private client: Client | null = null
  private isConnecting = false
  private waiting: ((client: Client) => void)[] | null = []

  call(action: (client: Client) => void) {
    if (this.client) run(action, this.client)
    else this.waiting?.push(action)
  }

  async connect(open: () => Promise<Client | null>) {
    if (this.isConnecting) return
    this.isConnecting = true
    const client = await open().catch(() => null)
    const waiting = this.waiting ?? []
    this.client = client
    this.waiting = null
    if (client) for (const action of waiting) run(action, client)
  }
}

/** Whoever logs something never fails for it. */
const run = <Client>(action: (client: Client) => void, client: Client) => {
  try {
    action(client)
  } catch {
    // The service misses one call.
  }
}
