/** Fake of expo/fetch's native request and response classes. */
import type {Realm} from './realm.ts'

const makers = `({SharedObject, fetchFor}) => {
  class NativeResponse extends SharedObject {
    get bodyUsed() { return false }
    get _rawHeaders() { return this.native.headers }
    get status() { return this.native.status }
    get statusText() { return this.native.statusText }
    get url() { return this.native.url }
    get redirected() { return false }
    async startStreaming() { return this.native.bytes }
    cancelStreaming() {}
    async arrayBuffer() { return this.native.bytes.buffer }
    async text() { return this.native.text }
  }
  class NativeRequest extends SharedObject {
    constructor(response) { super(); this.response = response }
    async start(url, init, body) { this.response.native = await fetchFor(url, init, body) }
    cancel() {}
  }
  return {NativeRequest, NativeResponse}
}`

type Init = {headers?: [string, string][]; method?: string}

/** Production address of the back end's functions. */
const functionsHost = /^https:\/\/(us-central1)-(demo-zorvi)\.cloudfunctions\.net/

export const fakeFetch = (
  realm: Realm,
  SharedObject: unknown,
  isOnline: () => boolean,
  functionsPort?: number,
) => {
  const fetchFor = (address: string, init: Init, body: Uint8Array | null) => {
    const url = address.replace(functionsHost, `http://localhost:${functionsPort}/$2/$1`)
    const run = async () => {
      // Only the local back end can be reached.
      if (!isOnline() || !/^https?:\/\/localhost/.test(url))
        throw new Error('The network connection was lost.')
      const {headers, method} = realm.fromRealm(init) as Init
      const response = await fetch(url, {
        body: body ? Buffer.from(body) : undefined,
        headers,
        method,
      })
      const bytes = new Uint8Array(await response.arrayBuffer())
      const {status, statusText} = response
      const text = new TextDecoder().decode(bytes)
      return {bytes, headers: [...response.headers], status, statusText, text, url}
    }
    return realm.toRealm(run())
  }
  return realm.run<(tools: object) => object>(makers)({SharedObject, fetchFor})
}
