type Source = {communityId?: string | null; networkId?: string | null; url?: string}

/** Tells the partner where a visitor comes from. What stands after a "#" never reaches them. */
export const trackedLink = ({communityId, networkId, url = ''}: Source) => {
  const [address = '', ...anchor] = url.split('#')
  const joint = address.includes('?') ? '&' : '?'
  const source = `source=Zorvi&medium=app&zorvi_group_${networkId || communityId || ''}`
  return [`${address}${joint}${source}`, ...anchor].join('#')
}
