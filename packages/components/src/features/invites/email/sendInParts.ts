/** The back end refuses a request as a whole if it exceeds the user's daily limit of invitations. */
const partSize = 100

/**
 * Sends invitations until all are sent or a request fails. `send` returns the addresses that were skipped,
 * because they were invited a short time ago.
 */
export async function sendInParts(
  emails: readonly string[],
  send: (part: readonly string[]) => Promise<readonly string[]>,
) {
  const heldBack: string[] = []
  for (let start = 0; start < emails.length; start += partSize) {
    try {
      heldBack.push(...(await send(emails.slice(start, start + partSize))))
    } catch (error) {
      return {error, heldBack, unsent: emails.slice(start)}
    }
  }
  return {heldBack, unsent: []}
}
