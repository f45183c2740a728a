type Source = {communityId?: string | null; networkId?: string | null; url?: string}

/** Adds the source as query parameters, before the fragment, which browsers don't send to the server. */
export const trackedLink = ({communityId, networkId, url = ''}: Source) => {
  const [address = '', ...anchor] = url.split('#')
  const separator = address.includes('?') ? '&' : '?'
  const source = `source=Zorvi&medium=app&zorvi_group_${networkId || communityId || ''}`
  return [`${address}${separator}${source}`, ...anchor].join('#')
}
