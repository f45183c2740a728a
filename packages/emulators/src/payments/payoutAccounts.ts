import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import type {Changes, Database} from '../database/Database.ts'
import {isValidKey} from '../database/values.ts'
import {FunctionError} from '../FunctionError.ts'
import {redirect, sendPage} from '../http.ts'
import type {Handler} from '../http.ts'
import {
  findGroupsWithChangedLeaders,
  hasStoppedLeading,
  listOtherLeaders,
  notifyLeaders,
} from '../notifications/formerLeaders.ts'
import {readGroup} from '../records/groups.ts'
import {inDeviceLanguage} from '../records/readerLanguage.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {readCustomer} from './paymentRecords.ts'
import {readConnectedAccount, redeemCode} from './provider/connect.ts'
import {returnPath} from './provider/connectHandler.ts'

const accountsOfGroups = 'stripe/communityToAccountMap'

/** What the app sees of an account, as the provider has it now. */
function mirrorAccount(database: Database, accountId: string) {
  const account = readConnectedAccount(database, accountId)
  if (!account) return
  const {capabilities, country, id, payout} = account
  const place = {accountId: id, country, currency: payout.currency, id: payout.id, isDefault: true}
  database.write({
    [`stripe/accounts/${id}`]: {
      capabilities,
      country,
      // Members read prices and fees by it: which bank it is, and its numbers, stand apart.
      externalAccounts: {[payout.id]: place},
      id,
      testMode: true,
    },
    [`stripe/payoutPlaces/${id}`]: {[payout.id]: {...payout, ...place}},
  })
}

/** The provider's code with which a group got its account. */
const linkedByPath = (groupId: string) => `payoutLinks/${groupId}`

/** Who is about to link an account, or changes one; and who chose where the group's money goes now. */
const starterPath = (groupId: string) => `payoutStarters/${groupId}`
const changerPath = (accountId: string) => `payoutChangers/${accountId}`
const linkerPath = (groupId: string) => `payoutLinkers/${groupId}`

/**
 * The provider sends people back without a login: by the secret alone it is known who had begun. Who changes an
 * account on its pages is known by the link that led them there.
 */
export const storePayoutAccountOwners = (changes: Changes, writerId?: string) =>
  Object.fromEntries(
    changes.flatMap(([[area, list, id], value]) => {
      if (!id || value === null) return []
      if (area === 'stripe' && list === 'oauth') return [[starterPath(id), writerId ?? null]]
      const isAccount = area === 'paymentProvider' && list === 'accounts' && writerId
      return isAccount ? [[changerPath(id), writerId]] : []
    }),
  )

const news = {
  changed: [
    'The bank account that receives the group’s payments has been changed. Please check that it’s the right one, and change it if not.',
    'グループの売上が入金される銀行口座が変更されました。正しい口座かご確認のうえ、必要に応じて変更してください。',
  ],
  formerLinker: [
    'The person who linked the group’s bank account no longer leads the group. Payments still go to the linked account. Please check that it’s the right one, and change it if not.',
    '銀行口座を登録した方が、グループの管理者ではなくなりました。グループの売上は、引き続き登録済みの口座に入金されます。正しい口座かご確認のうえ、必要に応じて変更してください。',
  ],
} satisfies Record<string, BilingualText>

const notifyOfPayouts = (
  world: World,
  groupId: string,
  {userIds, what}: {userIds: string[]; what: keyof typeof news},
) =>
  notifyLeaders(world, groupId, {
    body: news[what],
    deepLink: ZorviLinks.GroupAdmin_BankAccountSettings(groupId),
    inboxId: `payouts_${groupId}`,
    userIds,
  })

/** The money goes elsewhere from now on: all who lead hear of it, but for the one who chose so. */
function notifyOfPayoutChange(world: World, groupId: string, changerId: string | null) {
  const {database} = world
  if (changerId) database.write({[linkerPath(groupId)]: changerId})
  const userIds = listOtherLeaders(database, groupId, changerId ?? '')
  if (userIds.length > 0) notifyOfPayouts(world, groupId, {userIds, what: 'changed'})
}

/** Repeats what the provider has changed, and tells where it was the place of the payouts. */
export function onPayoutAccountChanged(world: World, accountId: string) {
  const {database} = world
  const readPlaces = () => Object.keys(database.read(`stripe/payoutPlaces/${accountId}`) ?? {})
  const former = readPlaces()
  mirrorAccount(database, accountId)
  const changerId = database.read<string>(changerPath(accountId))
  if (changerId) database.write({[changerPath(accountId)]: null})
  const groupId = findGroupOfAccount(database, accountId)
  const isChanged = former.length > 0 && readPlaces().join() !== former.join()
  if (groupId && isChanged) notifyOfPayoutChange(world, groupId, changerId)
}

/**
 * The account that a former leader has linked may well be the group's own, so the payouts go on. Those who
 * lead now hear of it once; where nobody does, the next ones will.
 */
function notifyOfFormerAccountOwner(world: World, groupId: string) {
  const {database} = world
  const linkerId = database.read<string>(linkerPath(groupId))
  if (!linkerId || !hasStoppedLeading(world, groupId, linkerId)) return
  const userIds = listOtherLeaders(database, groupId, linkerId)
  if (userIds.length === 0) return
  database.write({[linkerPath(groupId)]: null})
  notifyOfPayouts(world, groupId, {userIds, what: 'formerLinker'})
}

export const onPayoutLeadersChanged: DatabaseTrigger = (world, paths) => {
  for (const groupId of findGroupsWithChangedLeaders(paths))
    notifyOfFormerAccountOwner(world, groupId)
}

export const findGroupOfAccount = (database: Database, accountId: string) =>
  Object.entries(database.read<Record<string, string>>(accountsOfGroups) ?? {}).find(
    ([, linkedId]) => linkedId === accountId,
  )?.[0]

/** Play money pays no real account, nor the other way round. */
export function requireSameMode(database: Database, groupId: string, userId: string) {
  const accountId = database.read<string>(`${accountsOfGroups}/${groupId}`)
  const account = accountId && database.read<{testMode?: boolean}>(`stripe/accounts/${accountId}`)
  if (!account || Boolean(account.testMode) === Boolean(readCustomer(database, userId).testMode))
    return
  const reason = {reason: 'test-mode'}
  throw new FunctionError('failed-precondition', 'One side alone is in test mode', reason)
}

export const hasPayoutAccount = (database: Database, groupId: string) =>
  database.read(`${accountsOfGroups}/${groupId}`) !== null

/** From now on the group is paid through the account. */
export function linkAccount(database: Database, groupId: string, accountId: string) {
  mirrorAccount(database, accountId)
  const country = readConnectedAccount(database, accountId)?.country
  const hasCountry = database.read(`communityProfiles/${groupId}/countryCode`) !== null
  database.write({
    ...(!hasCountry && {[`communityProfiles/${groupId}/countryCode`]: country}),
    [`${accountsOfGroups}/${groupId}`]: accountId,
    [`stripe/oauth/${groupId}`]: null,
  })
}

/** Answers whether the provider's code was still good. */
function linkByCode(world: World, groupId: string, code: string) {
  const {database} = world
  const accountId = isValidKey(code) && redeemCode(database, code)
  if (!accountId) return false
  const starterId = database.read<string>(starterPath(groupId))
  const isAnother = database.read(linkedByPath(groupId)) !== null
  linkAccount(database, groupId, accountId)
  database.write({
    [linkedByPath(groupId)]: code,
    [linkerPath(groupId)]: starterId,
    [starterPath(groupId)]: null,
  })
  if (isAnother) notifyOfPayoutChange(world, groupId, starterId)
  return true
}

/** The app's own address for somebody who comes back: its scheme on a phone, its page in a browser. */
const toAppUrl = ({pageOrigin}: World, state: string) => {
  const [build, , , platform] = state.split(':')
  const scheme = build === 'prod' ? 'zorvi' : `zorvi-${build}`
  const place = `stripe/oauth/success?state=${encodeURIComponent(state)}`
  return platform === 'web' ? `${pageOrigin}/${place}` : `${scheme}://${place}`
}

/** Where the provider sends a leader who has agreed, or has not, to be paid through the platform. */
export const createPayoutReturnHandler =
  (world: World): Handler =>
  exchange => {
    const {path, url} = exchange
    if (path !== returnPath) return false
    const {database} = world
    const state = url.searchParams.get('state') ?? ''
    const code = url.searchParams.get('code') ?? ''
    const [, groupId = '', secret = ''] = state.split(':')
    const tell = (status: number, ...told: BilingualText) =>
      sendPage(exchange, inDeviceLanguage(exchange, told), status)
    if (url.searchParams.has('error')) {
      return tell(
        200,
        'No account was linked. You can go back to the app.',
        '銀行口座は登録されませんでした。アプリに戻れます。',
      )
    }
    const isKnown = isValidKey(groupId) && readGroup(database, groupId) !== null
    if (isKnown && hasPayoutAccount(database, groupId)) {
      // The way back got lost, and the page was loaded again.
      if (code && database.read(linkedByPath(groupId)) === code) {
        return redirect(exchange, toAppUrl(world, state))
      }
      // A second account would quietly take the payouts away from the first.
      return tell(
        409,
        'The group has a linked account already.',
        'このグループには、すでに銀行口座が登録されています。',
      )
    }
    const expected = isKnown && database.read<string>(`stripe/oauth/${groupId}/secret`)
    if (!secret || !expected) {
      return tell(
        403,
        'This link has expired. Please start again in the app.',
        'このリンクの有効期限が切れています。アプリからもう一度お試しください。',
      )
    }
    if (expected !== secret) {
      return tell(
        403,
        'Another leader of your group has started to link an account after you, so nothing was linked here. Ask who it was, or start again in the app.',
        'あなたのあとに、グループの別の管理者が銀行口座の登録を始めたため、ここでは登録されませんでした。ほかの管理者に確認するか、アプリからもう一度お試しください。',
      )
    }
    if (!world.journal.runTransaction(() => linkByCode(world, groupId, code))) {
      return tell(403, 'This link was used already.', 'このリンクはすでに使用されています。')
    }
    return redirect(exchange, toAppUrl(world, state))
  }
