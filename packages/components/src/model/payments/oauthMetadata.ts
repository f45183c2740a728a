/** What the user was doing when they were asked to connect a payout account. */
export type OAuthMetadata = {communityId?: string; eventId?: string; type?: string}

/** Encodes JSON as Base64, which never contains the colon that separates the parts of the state. */
export const encodeMetadata = (value: unknown) =>
  btoa(
    encodeURIComponent(JSON.stringify(value)).replace(/%(..)/g, (_, hex: string) =>
      String.fromCharCode(parseInt(hex, 16)),
    ),
  )

/** Throws for text in another format. */
export const decodeMetadata = <Value>(text: string): Value => {
  const bytes = Array.from(atob(text), byte => byte.charCodeAt(0).toString(16).padStart(2, '0'))
  return JSON.parse(decodeURIComponent(bytes.map(byte => `%${byte}`).join('')))
}

/** Adds metadata to the OAuth state. The payment provider returns it when the user comes back. */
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
