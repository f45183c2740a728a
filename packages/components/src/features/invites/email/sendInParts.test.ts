import {sendInParts} from './sendInParts'

it('invites as many people as the back end accepts, and returns the others', async () => {
  const emails = Array.from({length: 250}, (_, index) => `ada${index}@example.com`)
  const refusal = new Error('The rate limit is exceeded')
  let accepted = 0
  const send = async (part: readonly string[]) => {
    if (accepted + part.length > 220) throw refusal
    accepted += part.length
    return part.slice(0, 1)
  }
  expect(await sendInParts(emails, send)).toEqual({
    error: refusal,
    heldBack: [emails[0], emails[100]],
    unsent: emails.slice(200),
  })
})
