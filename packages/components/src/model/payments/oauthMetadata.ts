/** What a person was doing when the payout account was asked for. */
export type OAuthMetadata = {communityId?: string; eventId?: string; type?: string}

/** Base64 of the text's UTF-8 bytes: it never holds the colon that separates the state's parts. */
export const encodeMetadata = (value: unknown) =>
  btoa(
    encodeURIComponent(JSON.stringify(value)).replace(/%(..)/g, (_, hex: string) =>
      String.fromCharCode(parseInt(hex, 16)),
    ),
  )

/** Fails for a text that is something else. */
export const decodeMetadata = <Value>(text: string): Value => {
  const bytes = Array.from(atob(text), byte => byte.charCodeAt(0).toString(16).padStart(2, '0'))
  return JSON.parse(decodeURIComponent(bytes.map(byte => `%${byte}`).join('')))
}

/** Sends along what the person was doing, and gets it back when they return. */
export const encodeOauthMetadataToUrl = ({
  metadata,
  oauthUrl,
}: {
  metadata: OAuthMetadata | undefined
  oauthUrl: string
}) => {
  if (!metadata) return oauthUrl
  const url = new URL(oauthUrl)
  const state = url.searchParams.get('state') ?? ''
  url.searchParams.set('state', `${state}:${encodeMetadata(metadata)}`)
  return url.href
}
