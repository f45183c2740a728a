/** Resolves a short link to its target. Rejects if it has none. */
export const resolveDynamicLink = async (link: string) => {
  // A link that was not shortened contains its target.
  const target = new URL(link).searchParams.get('link')
  if (target) return target
  const response = await fetch(link)
  if (!response.ok || new URL(response.url).host === new URL(link).host) {
    throw new Error(`The short link could not be resolved (${response.status})`)
  }
  return response.url
}
