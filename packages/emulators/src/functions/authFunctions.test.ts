import {openTestWorld, personOf} from '../testWorld.ts'
import type {World} from '../World.ts'
import {samplePeople} from '../samples/samplePeople.ts'
import {runFunction} from './functionsServer.ts'

it('locks an e-mail code after ten wrong attempts', async () => {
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

it('normalizes full-width letters in an e-mail address', async () => {
  const {call, world} = openTestWorld()
  const request = {email: 'ｔａｒｏ@Example.com', secret: 'secret'}
  await call('visitor', 'sendSignInCodeEmail', request)
  const {email, verificationCode} = world.accounts.mails.at(-1)!
  expect(email).toBe('taro@example.com')
  const answer = {email, secret: 'secret', verificationCode}
  expect(await call('visitor', 'signInLinkFromCode', answer)).toContain('mode=signIn')
})

it('accepts the owner’s code although strangers request and guess codes for the same address', async () => {
  const {world} = openTestWorld()
  const email = 'somebody@example.com'
  const run = (name: string, address: string, data: object) =>
    runFunction(name, {data: {email, ...data}}, {address, person: personOf(address), world})
  const requestCode = (address: string, secret: string) =>
    run('sendSignInCodeEmail', address, {secret})
  const enter = (address: string, secret: string, verificationCode = 'wrong') =>
    run('signInLinkFromCode', address, {secret, verificationCode})
  const refused = {code: 'resource-exhausted'}

  await requestCode('home', 'first')
  const {verificationCode} = world.accounts.mails.at(-1)!
  for (const stranger of ['one', 'two', 'three', 'four']) {
    for (let count = 0; count < 10; count += 1) {
      const secret = `${stranger}-${count}`
      await requestCode(stranger, secret)
      for (let guess = 0; guess < 5; guess += 1) await enter(stranger, secret).catch(() => {})
    }
    await expect(requestCode(stranger, 'more')).rejects.toMatchObject(refused)
  }
  expect(await enter('home', 'first', verificationCode)).toContain('mode=signIn')
  await requestCode('home', 'second')
  // After this many wrong codes for the address, each new code allows one attempt.
  await expect(enter('home', 'second')).rejects.toMatchObject({code: 'invalid-argument'})
  await expect(enter('home', 'second')).rejects.toMatchObject(refused)
  await requestCode('home', 'third')
  const third = world.accounts.mails.at(-1)!.verificationCode
  expect(await enter('home', 'third', third)).toContain('mode=signIn')

  for (let count = 0; count < 7; count += 1) await requestCode('five', `five-${count}`)
  await expect(requestCode('six', 'six')).rejects.toMatchObject(refused)
})

it('exports lists only to an address that was confirmed by a mailed code', async () => {
  const {call, printed, world} = openTestWorld()
  const {userId} = samplePeople.leader
  const email = 'new@example.com'
  await call(userId, 'user-updateUserSettings', {settings: {email}})
  const list = () => call(userId, 'members-exportMemberData', {communityId: 'sample-runners'})
  await expect(list()).rejects.toMatchObject({details: {preconditionType: 'confirmed-email'}})
  const attempt = {email, secret: 'secret'}
  await call(userId, 'sendSignInCodeEmail', attempt)
  await expect(call(userId, 'verifyEmailDomain', attempt)).rejects.toThrow('does not match')
  const {verificationCode} = world.accounts.mails.at(-1)!
  await call(userId, 'verifyEmailDomain', {...attempt, verificationCode})
  await list()
  expect(printed.at(-1)).toContain(`E-mail to ${email}: Harbour`)
})

describe('a new sign-in address', () => {
  const {email: formerEmail, userId} = samplePeople.leader
  const email = 'new@example.com'
  const attempt = {email, secret: 'secret'}

  const openPhone = (world: World) => {
    const {idToken} = world.accounts.signIn(world.accounts.get(userId)!, 'password')
    return {
      call: (name: string, data: object = {}) =>
        runFunction(
          name,
          {data: {...attempt, ...data}},
          {person: world.accounts.findPerson(idToken), world},
        ),
      isSignedIn: () => world.accounts.findPerson(idToken) !== null,
    }
  }
  const requestNewLogin = async () => {
    const {printed, world} = openTestWorld()
    const [phone, other] = [openPhone(world), openPhone(world)]
    await phone.call('sendSignInCodeEmail', {isNewLogin: true})
    const mail = world.accounts.mails.at(-1)!
    const enter = (verificationCode = mail.verificationCode) =>
      phone.call('verifyEmailDomain', {verificationCode})
    return {account: world.accounts.get(userId)!, enter, mail, other, phone, printed, world}
  }

  it('takes effect when the code is entered on the device that requested it', async () => {
    const {account, enter, other, phone, printed, world} = await requestNewLogin()
    await expect(enter('wrong')).rejects.toMatchObject({code: 'invalid-argument'})
    expect(account.email).toBe(formerEmail)
    await enter()
    expect(account.email).toBe(email)
    expect(world.database.read(`userSettings/${userId}/email`)).toBe(email)
    expect([phone.isSignedIn(), other.isSignedIn()]).toEqual([true, false])
    expect(printed.at(-1)).toContain(
      `E-mail to ${formerEmail}: You now sign in to Zorvi with ${email}`,
    )
    // The app repeats the call if the response was lost.
    await enter()
    expect(world.accounts.findByEmail(formerEmail)).toBeUndefined()
  })

  it('removes Google and Apple logins of the former address only', async () => {
    const {account, enter, printed, world} = await requestNewLogin()
    const google = {email: formerEmail, providerId: 'google.com', rawId: 'work'}
    const apple = {email: 'home@example.com', providerId: 'apple.com', rawId: 'home'}
    world.accounts.update(account, {identities: [google, apple]})
    expect(await enter()).toEqual({closedLogins: ['Google']})
    expect(account.identities).toEqual([apple])
    expect(printed.at(-1)).toContain('Google under this address no longer opens')
  })

  it('keeps the Apple login of a hidden address, which is never reassigned', async () => {
    const {account, enter, world} = await requestNewLogin()
    const hidden = 'x1@privaterelay.appleid.com'
    const apple = {email: hidden, providerId: 'apple.com', rawId: 'x1'}
    world.accounts.update(account, {email: hidden, identities: [apple]})
    await enter()
    expect(account).toMatchObject({email, identities: [apple]})
  })

  it('can’t be confirmed by somebody who only reads the mail', async () => {
    const {account, mail, phone, printed, world} = await requestNewLogin()
    expect(printed.join()).not.toContain(mail.oobLink)
    await runFunction(
      'signInLinkOpened',
      {data: {...attempt, signInLink: mail.oobLink}},
      {person: null, world},
    )
    await expect(phone.call('verifyEmailDomain')).rejects.toThrow('does not match')
    const stranger = {person: personOf('sample-visitor'), world}
    const entered = {...attempt, verificationCode: mail.verificationCode}
    await expect(runFunction('verifyEmailDomain', {data: entered}, stranger)).rejects.toThrow(
      'another account',
    )
    expect(account.email).toBe(formerEmail)
  })

  it('is rejected if another account has taken it in the meantime', async () => {
    const {account, enter, phone, world} = await requestNewLogin()
    world.accounts.add({email})
    const taken = {code: 'already-exists'}
    await expect(enter()).rejects.toMatchObject(taken)
    await expect(phone.call('sendSignInCodeEmail', {isNewLogin: true})).rejects.toMatchObject(taken)
    expect(account.email).toBe(formerEmail)
  })

  it('requires a recent sign-in', async () => {
    const {phone} = await requestNewLogin()
    jest.useFakeTimers({now: Date.now() + 6 * 60_000})
    await expect(phone.call('sendSignInCodeEmail', {isNewLogin: true})).rejects.toMatchObject({
      code: 'failed-precondition',
    })
    jest.useRealTimers()
  })
})

it('limits uploads of contacts, which could reveal the owners of phone numbers', async () => {
  const {call} = openTestWorld()
  const upload = (first: number, count: number) =>
    call('curious', 'contacts-contactsUpdated', {
      contacts: [
        {phoneNumbers: Array.from({length: count}, (_, index) => `+1202555${first + index}`)},
      ],
      installationId: 'phone',
    })
  await upload(1000, 400)
  for (let count = 1; count < 10; count += 1) await upload(1000 + count, 400)
  // Uploading an unchanged address book doesn't count.
  for (let count = 1; count < 20; count += 1) await upload(1009, 400)
  await expect(upload(1000, 200)).rejects.toMatchObject({code: 'resource-exhausted'})
})
