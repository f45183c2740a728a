import {readCustomer} from '../payments/paymentRecords.ts'
import {cancelIntents} from '../payments/provider/provider.ts'
import {contactFields, personalFields, readSettings} from '../records/people.ts'
import type {World} from '../World.ts'
import type {Account} from './Accounts.ts'

/** What the account knows of whoever had it: their name, number, contacts, card, and what they told groups. */
function forgetHolder({database}: World, userId: string) {
  const {communities = {}} = readSettings(database, userId)
  // Nor does anybody pay what somebody else has left open.
  const {customerId} = readCustomer(database, userId)
  if (customerId) cancelIntents(database, customerId)
  database.write({[`stripe/users/${userId}/paymentMethod`]: null})
  const fields = [...personalFields, ...contactFields, 'creationTimestamp']
  const places = [
    ...fields.map(field => `userSettings/${userId}/${field}`),
    ...[...personalFields, 'profilePictureUrl'].map(field => `userProfiles/${userId}/${field}`),
    ...Object.keys(communities).map(id => `communityMemberPrivateInfo/${id}/${userId}`),
    `stripe/users/${userId}`,
    `uploadedContacts/${userId}`,
  ]
  database.write(Object.fromEntries(places.map(place => [place, null])))
}

/**
 * Somebody has shown that they read the mail of an account's address. One that was never confirmed is no
 * more than a claim: anybody can name anybody's. If the account has a way in that is proven, it is that
 * person's, who loses nothing but the address, and the owner of the address begins anew. Otherwise the
 * account is the owner's, and holds nothing of whoever was there before.
 */
export function claimAccount(world: World, account: Account): Account | undefined {
  const {accounts} = world
  const {confirmedEmail, email = '', identities, phoneNumber, userId} = account
  if (accounts.hasConfirmed(userId, email)) {
    accounts.update(account, {emailVerified: true})
    return account
  }
  const claimed = {password: undefined, signsInByLink: false}
  const isFree = confirmedEmail !== undefined && !accounts.findByEmail(confirmedEmail)
  if (phoneNumber || identities.length > 0 || confirmedEmail) {
    // Whoever mistypes a new address signs in with the one before it.
    const changed = isFree
      ? {email: confirmedEmail, emailVerified: true}
      : {...claimed, email: undefined, emailVerified: false}
    accounts.update(account, changed)
    const told = `userSettings/${userId}/email`
    const next = isFree ? confirmedEmail : null
    if (world.database.read(told) === email) world.database.write({[told]: next})
    return undefined
  }
  accounts.endSessions(account)
  forgetHolder(world, userId)
  accounts.update(account, {
    ...claimed,
    confirmedEmail: undefined,
    displayName: undefined,
    emailVerified: true,
    photoUrl: undefined,
  })
  return account
}
