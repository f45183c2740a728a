import type {MemberPrivateInfo} from '../../../../components/src/model/account/privateInfo/privateInfoRecords.ts'
import type {NewMemberSettings} from '../../../../components/src/model/groups/profile/communityProfileRecord.ts'
import {localTime} from '../../events/localTime.ts'
import {isExempt} from '../../payments/exemptions.ts'
import {readSubscription} from '../../payments/memberships.ts'
import {readPaymentSettings} from '../../payments/paymentRecords.ts'
import type {MembershipStatus} from '../../payments/paymentRecords.ts'
import {readGroup, zoneOfGroup} from '../../records/groups.ts'
import {adminRoleName, readMetrics, readRoleMemberIds, readRoles} from '../../records/membership.ts'
import type {MemberRecord} from '../../records/membership.ts'
import {deletedAccountName, hasSettings, readSettings} from '../../records/people.ts'
import {findEmailForLeaders} from '../../records/privateAnswers.ts'
import type {World} from '../../World.ts'
import {readText} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireConfirmedEmail} from '../requireConfirmedEmail.ts'
import {toSpreadsheet} from '../toSpreadsheet.ts'
import {requireLeader} from './requireGroup.ts'

type Text = readonly [english: string, japanese: string]
/** Returns a text in the caller's language. */
type Translate = (text: Text | undefined) => string

type Payment = {
  amountInCents?: number
  currency?: string
  eventName?: string
  payerUserId?: string
  timestampPayment?: number
  type?: string
}

const day = (time: number, zone: string) => localTime(time, zone).toPlainDate().toString()

const statusTexts: Readonly<Record<string, Text>> = {
  active: ['Active', '有効'],
  canceled_unpaid: ['Ended', '終了'],
  canceled_user: ['Canceled', '解約済み'],
  past_due: ['Payment due', '支払い遅延'],
  past_due_unpaid: ['Ended unpaid', '未払いで終了'],
  paused: ['Paused', '一時停止'],
  trial_expired: ['Trial ended', '無料トライアル終了'],
  trialing: ['Free trial', '無料トライアル中'],
}

type PrivateColumn = readonly [
  setting: keyof NewMemberSettings,
  field: Exclude<keyof MemberPrivateInfo, 'customResponses'>,
  title: Text,
]
const privateColumns: readonly PrivateColumn[] = [
  ['birthDate', 'birthDate', ['Birthday', '誕生日']],
  ['gender', 'gender', ['Gender', '性別']],
  ['mailingAddress', 'addressLine1', ['Address', '住所']],
  ['mailingAddress', 'addressLine2', ['Address, line 2', '住所（続き）']],
  ['mailingAddress', 'addressCity', ['City', '市区町村']],
  ['mailingAddress', 'addressState', ['State', '都道府県']],
  ['mailingAddress', 'addressZip', ['Postal code', '郵便番号']],
  ['emergencyContact', 'emergencyContactName', ['Emergency contact', '緊急連絡先']],
  ['emergencyContact', 'emergencyContactRelationship', ['Relationship', '続柄']],
  [
    'emergencyContact',
    'emergencyContactPhoneNumber',
    ['Emergency phone number', '緊急連絡先の電話番号'],
  ],
]

const genderTexts: Readonly<Record<string, Text>> = {
  decline: ['Prefer not to say', '回答しない'],
  female: ['Female', '女性'],
  male: ['Male', '男性'],
  nonBinary: ['Non-binary', 'ノンバイナリー'],
}

/** Members without a plan may have no status. */
const noPlanTexts = {
  exempt: ['Exempt', '会費免除'],
  unpaid: ['Not paid', '未払い'],
} as const satisfies Record<string, Text>

function listMembers(world: World, groupId: string, translate: Translate) {
  const {database} = world
  const members = database.read<Record<string, MemberRecord>>(`communityMembers/${groupId}`) ?? {}
  const memberSettings = database.read<NewMemberSettings>(
    `communityProfiles/${groupId}/newMemberSettings`,
  )
  const questions = Object.entries(memberSettings?.customQuestions ?? {})
  const answers = privateColumns.filter(([setting]) => memberSettings?.[setting])
  const {active, membershipPlans = {}, membershipType} = readPaymentSettings(database, groupId)
  const roles = readRoles(database, groupId).map(({id, name, roleType}) => ({
    name: roleType === 'admin' ? translate(adminRoleName) : name,
    userIds: new Set(readRoleMemberIds(database, groupId, id)),
  }))
  const zone = zoneOfGroup(database, groupId)
  const areDuesRequired = active === true && membershipType === 'required'
  const describeMembership = (userId: string, status: string) => {
    const subscription = readSubscription(database, groupId, userId)
    // A trial with a chosen plan is stored as active, an exemption without a plan as paused.
    if (status === 'active' && subscription?.status === 'trialing') return statusTexts.trialing
    if (status === 'paused' && !subscription?.paused) return noPlanTexts.exempt
    if (statusTexts[status] || !areDuesRequired) return statusTexts[status]
    return noPlanTexts[isExempt(database, groupId, userId) ? 'exempt' : 'unpaid']
  }
  const titles: Text[] = [
    ['Name', '名前'],
    ['E-mail', 'メールアドレス'],
    ['Phone number', '電話番号'],
    ['First joined', '参加日'],
    ['Roles', 'ロール'],
    ['Events attended', 'イベント参加回数'],
    ['Events hosted', 'イベント主催回数'],
    ['Membership plan', 'メンバーシッププラン'],
    ['Membership', 'メンバーシップ'],
    ...answers.map(([, , title]) => title),
  ]
  const rows = Object.entries(members).map(([userId, member]) => {
    const privateInfo =
      database.read<MemberPrivateInfo>(`communityMemberPrivateInfo/${groupId}/${userId}`) ?? {}
    const gender = genderTexts[privateInfo.gender ?? '']
    const translatedInfo = gender ? {...privateInfo, gender: translate(gender)} : privateInfo
    const {priceId = '', status = ''} =
      database.read<MembershipStatus>(
        `stripe/subscriptions/membershipStatus/${groupId}/${userId}`,
      ) ?? {}
    const metrics = readMetrics(database, groupId, userId)
    const joined = member.timestampFirstJoined ?? member.joinTimestamp
    return [
      member.fullName,
      findEmailForLeaders(world, groupId, userId),
      privateInfo.phoneNumber,
      joined && day(joined, zone),
      roles.flatMap(({name, userIds}) => (userIds.has(userId) ? name : [])).join(', '),
      metrics.allTimeEventAttendanceCount ?? 0,
      metrics.allTimeHostCount ?? 0,
      membershipPlans[priceId]?.name,
      translate(describeMembership(userId, status)),
      ...answers.map(([, field]) => translatedInfo[field]),
      ...questions.map(([id]) => privateInfo.customResponses?.[id]),
    ]
  })
  return [[...titles.map(translate), ...questions.map(([, question]) => question)], ...rows]
}

const paymentTexts: Readonly<Record<string, Text>> = {
  donation: ['Donation', '寄付'],
  eventContribution: ['Event contribution', 'イベントへの寄付'],
  eventPayment: ['Event', 'イベント'],
  groupMembership: ['Membership', 'メンバーシップ'],
  refund: ['Refund', '返金'],
}

function listPayments({database}: World, groupId: string, translate: Translate) {
  const payments = Object.values(
    database.read<Record<string, Payment>>(`stripe/communityPayments/${groupId}`) ?? {},
  )
  const zone = zoneOfGroup(database, groupId)
  const titles: Text[] = [
    ['Date', '日付'],
    ['Name', '名前'],
    ['For', '内容'],
    ['Event', 'イベント'],
    ['Amount', '金額'],
    ['Currency', '通貨'],
  ]
  const rows = payments
    .toSorted((one, other) => (other.timestampPayment ?? 0) - (one.timestampPayment ?? 0))
    .map(({amountInCents = 0, currency = 'usd', eventName, payerUserId = '', ...payment}) => [
      payment.timestampPayment && day(payment.timestampPayment, zone),
      hasSettings(database, payerUserId)
        ? readSettings(database, payerUserId).fullName
        : translate(deletedAccountName),
      translate(paymentTexts[payment.type ?? '']),
      eventName,
      // Refunds are negative numbers, so that a spreadsheet can add them up.
      currency === 'jpy' ? amountInCents : amountInCents / 100,
      currency.toUpperCase(),
    ])
  return [titles.map(translate), ...rows]
}

/** Sends a table to the caller's e-mail address. */
const exportTable =
  (name: Text, list: (world: World, groupId: string, translate: Translate) => unknown[][]) =>
  (payload: Payload, call: Call) => {
    const {groupId} = requireLeader(payload, call)
    const {database, sendMail} = call.world
    const email = requireConfirmedEmail(call, 'mailedTables')
    const isJapanese = readText(payload, 'locale').startsWith('ja')
    const translate: Translate = text => text?.[isJapanese ? 1 : 0] ?? ''
    const table = toSpreadsheet(list(call.world, groupId, translate))
    const groupName = readGroup(database, groupId)?.communityName ?? ''
    sendMail(email, `${groupName}${isJapanese ? '：' : ', '}${translate(name)}\n${table}`)
    return null
  }

export const adminFunctions = {
  'members-exportMemberData': exportTable(['members', 'メンバー'], listMembers),
  'members-exportPaymentData': exportTable(['payments', '支払い'], listPayments),
} satisfies Callables
