import {openTestWorld} from '../testWorld.ts'

it('lets nobody guess the code of a mail', async () => {
  const {call, world} = openTestWorld()
  const attempt = {email: 'somebody@example.com', secret: 'secret'}
  const enter = (verificationCode: string) =>
    call('visitor', 'signInLinkFromCode', {...attempt, verificationCode})
  await call('visitor', 'sendSignInCodeEmail', attempt)
  const code = world.accounts.mails.at(-1)?.verificationCode ?? ''
  await expect(enter('wrong')).rejects.toMatchObject({code: 'invalid-argument'})
  expect(await enter(code)).toContain('mode=signIn')
  for (let count = 1; count < 10; count += 1) await enter('wrong').catch(() => undefined)
  await expect(enter(code)).rejects.toMatchObject({code: 'resource-exhausted'})
})
