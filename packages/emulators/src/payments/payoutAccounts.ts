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

/** Copies an account from the provider to the records that the app reads. */
function mirrorAccount(database: Database, accountId: string) {
  const account = readConnectedAccount(database, accountId)
  if (!account) return
  const {capabilities, country, id, payout} = account
  const destination = {
    accountId: id,
    country,
    currency: payout.currency,
    id: payout.id,
    isDefault: true,
  }
  database.write({
    [`stripe/accounts/${id}`]: {
      capabilities,
      country,
      // All members can read this record, because the app needs it for prices and fees. Bank details are
      // stored separately.
      externalAccounts: {[payout.id]: destination},
      id,
      testMode: true,
    },
    [`stripe/payoutPlaces/${id}`]: {[payout.id]: {...payout, ...destination}},
  })
}

/** The OAuth code with which the group's account was linked. */
const linkCodePath = (groupId: string) => `payoutLinks/${groupId}`

/** Users who started linking an account, changed an account, and linked the group's current account. */
const linkingUserPath = (groupId: string) => `payoutStarters/${groupId}`
const changingUserPath = (accountId: string) => `payoutChangers/${accountId}`
const accountOwnerPath = (groupId: string) => `payoutLinkers/${groupId}`

/**
 * Records who links or changes an account. The provider's redirect back to the app isn't authenticated, so
 * the user who created the OAuth secret counts. On the provider's pages, the user is known from the login
 * link.
 */
export const storePayoutAccountOwners = (changes: Changes, writerId?: string) =>
  Object.fromEntries(
    changes.flatMap(([[area, list, id], value]) => {
      if (!id || value === null) return []
      if (area === 'stripe' && list === 'oauth') return [[linkingUserPath(id), writerId ?? null]]
      const isAccount = area === 'paymentProvider' && list === 'accounts' && writerId
      return isAccount ? [[changingUserPath(id), writerId]] : []
    }),
  )

const notices = {
  changed: [
    'The bank account that receives the group’s payments has been changed. Please check that it’s the right one, and change it if not.',
    'グループの売上が入金される銀行口座が変更されました。正しい口座かご確認のうえ、必要に応じて変更してください。',
  ],
  formerAccountOwner: [
    'The person who linked the group’s bank account no longer leads the group. Payments still go to the linked account. Please check that it’s the right one, and change it if not.',
    '銀行口座を登録した方が、グループの管理者ではなくなりました。グループの売上は、引き続き登録済みの口座に入金されます。正しい口座かご確認のうえ、必要に応じて変更してください。',
  ],
} satisfies Record<string, BilingualText>

const notifyOfPayouts = (
  world: World,
  groupId: string,
  {userIds, type}: {userIds: string[]; type: keyof typeof notices},
) =>
  notifyLeaders(world, groupId, {
    body: notices[type],
    deepLink: ZorviLinks.GroupAdmin_BankAccountSettings(groupId),
    inboxId: `payouts_${groupId}`,
    userIds,
  })

/** Notifies the group's leaders that payouts go to another account, except the leader who changed it. */
function notifyOfPayoutChange(world: World, groupId: string, changerId: string | null) {
  const {database} = world
  if (changerId) database.write({[accountOwnerPath(groupId)]: changerId})
  const userIds = listOtherLeaders(database, groupId, changerId ?? '')
  if (userIds.length > 0) notifyOfPayouts(world, groupId, {userIds, type: 'changed'})
}

/** Copies changes from the provider, and notifies the leaders if the payout destination has changed. */
export function onPayoutAccountChanged(world: World, accountId: string) {
  const {database} = world
  const readPlaces = () => Object.keys(database.read(`stripe/payoutPlaces/${accountId}`) ?? {})
  const former = readPlaces()
  mirrorAccount(database, accountId)
  const changerId = database.read<string>(changingUserPath(accountId))
  if (changerId) database.write({[changingUserPath(accountId)]: null})
  const groupId = findGroupOfAccount(database, accountId)
  const isChanged = former.length > 0 && readPlaces().join() !== former.join()
  if (groupId && isChanged) notifyOfPayoutChange(world, groupId, changerId)
}

/**
 * Notifies the leaders once that the group's account was linked by a former leader. Payouts continue, because
 * the account may belong to the group. Without leaders, the notification waits for the next ones.
 */
function notifyOfFormerAccountOwner(world: World, groupId: string) {
  const {database} = world
  const accountOwnerId = database.read<string>(accountOwnerPath(groupId))
  if (!accountOwnerId || !hasStoppedLeading(world, groupId, accountOwnerId)) return
  const userIds = listOtherLeaders(database, groupId, accountOwnerId)
  if (userIds.length === 0) return
  database.write({[accountOwnerPath(groupId)]: null})
  notifyOfPayouts(world, groupId, {userIds, type: 'formerAccountOwner'})
}

export const onPayoutLeadersChanged: DatabaseTrigger = (world, paths) => {
  for (const groupId of findGroupsWithChangedLeaders(paths))
    notifyOfFormerAccountOwner(world, groupId)
}

export const findGroupOfAccount = (database: Database, accountId: string) =>
  Object.entries(database.read<Record<string, string>>(accountsOfGroups) ?? {}).find(
    ([, linkedId]) => linkedId === accountId,
  )?.[0]

/** Refuses payments between test accounts and live accounts. */
export function requireSameMode(database: Database, groupId: string, userId: string) {
  const accountId = database.read<string>(`${accountsOfGroups}/${groupId}`)
  const account = accountId && database.read<{testMode?: boolean}>(`stripe/accounts/${accountId}`)
  if (!account || Boolean(account.testMode) === Boolean(readCustomer(database, userId).testMode))
    return
  const reason = {reason: 'test-mode'}
  throw new FunctionError('failed-precondition', 'Test and live accounts can’t be mixed', reason)
}

export const hasPayoutAccount = (database: Database, groupId: string) =>
  database.read(`${accountsOfGroups}/${groupId}`) !== null

/** Links the account that receives the group's payouts. */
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

/** Links the account of an OAuth code. Returns whether the code was still valid. */
function linkByCode(world: World, groupId: string, code: string) {
  const {database} = world
  const accountId = isValidKey(code) && redeemCode(database, code)
  if (!accountId) return false
  const linkingUserId = database.read<string>(linkingUserPath(groupId))
  const hadAccount = database.read(linkCodePath(groupId)) !== null
  linkAccount(database, groupId, accountId)
  database.write({
    [linkCodePath(groupId)]: code,
    [accountOwnerPath(groupId)]: linkingUserId,
    [linkingUserPath(groupId)]: null,
  })
  if (hadAccount) notifyOfPayoutChange(world, groupId, linkingUserId)
  return true
}

/** The URL that returns to the app: its scheme on a phone, its page in a browser. */
const toAppUrl = ({pageOrigin}: World, state: string) => {
  const [build, , , platform] = state.split(':')
  const scheme = build === 'prod' ? 'zorvi' : `zorvi-${build}`
  const path = `stripe/oauth/success?state=${encodeURIComponent(state)}`
  return platform === 'web' ? `${pageOrigin}/${path}` : `${scheme}://${path}`
}

/** The OAuth redirect: links the account if the leader has agreed. */
export const createPayoutReturnHandler =
  (world: World): Handler =>
  exchange => {
    const {path, url} = exchange
    if (path !== returnPath) return false
    const {database} = world
    const state = url.searchParams.get('state') ?? ''
    const code = url.searchParams.get('code') ?? ''
    const [, groupId = '', secret = ''] = state.split(':')
    const sendText = (status: number, ...text: BilingualText) =>
      sendPage(exchange, inDeviceLanguage(exchange, text), status)
    if (url.searchParams.has('error')) {
      return sendText(
        200,
        'No account was linked. You can go back to the app.',
        '銀行口座は登録されませんでした。アプリに戻れます。',
      )
    }
    const groupExists = isValidKey(groupId) && readGroup(database, groupId) !== null
    if (groupExists && hasPayoutAccount(database, groupId)) {
      // The page was reloaded after a lost response.
      if (code && database.read(linkCodePath(groupId)) === code) {
        return redirect(exchange, toAppUrl(world, state))
      }
      // A second account would silently replace the first one.
      return sendText(
        409,
        'The group has a linked account already.',
        'このグループには、すでに銀行口座が登録されています。',
      )
    }
    const expected = groupExists && database.read<string>(`stripe/oauth/${groupId}/secret`)
    if (!secret || !expected) {
      return sendText(
        403,
        'This link has expired. Please start again in the app.',
        'このリンクの有効期限が切れています。アプリからもう一度お試しください。',
      )
    }
    if (expected !== secret) {
      return sendText(
        403,
        'Another leader of your group has started to link an account after you, so nothing was linked here. Ask who it was, or start again in the app.',
        'あなたのあとに、グループの別の管理者が銀行口座の登録を始めたため、ここでは登録されませんでした。ほかの管理者に確認するか、アプリからもう一度お試しください。',
      )
    }
    if (!world.journal.runTransaction(() => linkByCode(world, groupId, code))) {
      return sendText(403, 'This link was used already.', 'このリンクはすでに使用されています。')
    }
    return redirect(exchange, toAppUrl(world, state))
  }
