import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {notifyPeople, shorten} from '../notifications/notifyPeople.ts'
import {readGroup} from '../records/groups.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import type {World} from '../World.ts'
import type {Plan} from './paymentRecords.ts'
import {describeDay} from './dayTexts.ts'
import {describePrice} from './priceTexts.ts'

/**
 * `invited`: a non-member can join with the plan. `offered`: a member can choose the plan. `moved`: an admin
 * assigned another plan for the next period. `kept`: such a change was undone. `chosen`: a plan chosen during
 * the trial will be charged for the first time. `resumed`: an exemption has ended.
 */
type Reason = 'chosen' | 'invited' | 'kept' | 'moved' | 'offered' | 'resumed'

export type PlanNotice = {
  /** charged once, with the first payment */
  fee?: number
  plan: Plan
  reason: Reason
  /** when the plan is first charged */
  startsAt?: number
  userIds: string[]
  zone: string
}

/** Users who will be charged see the price and the first day. */
function describe({fee, plan, reason, startsAt = 0, zone}: PlanNotice): BilingualText {
  // Notifications cut off long texts at their end, where the price is.
  const name = shorten(plan.name ?? '', 80)
  const [price, priceInJapanese] = describePrice(plan, fee)
  const [day, dayInJapanese] = describeDay(startsAt, zone)
  switch (reason) {
    case 'chosen':
      return [
        `From ${day} on you pay for the plan “${name}”: ${price}.`,
        `${dayInJapanese}から、プラン「${name}」（${priceInJapanese}）のお支払いが始まります。`,
      ]
    case 'invited':
    case 'offered':
      return [
        `The membership plan “${name}” is ready for you.`,
        `メンバーシッププラン「${name}」に加入できます。`,
      ]
    case 'kept':
      return [
        `You stay on the plan “${name}”. From ${day} on: ${price}.`,
        `プランは「${name}」のまま変わりません。${dayInJapanese}からの会費：${priceInJapanese}。`,
      ]
    case 'moved':
      return [
        `From ${day} on you are on the plan “${name}”: ${price}.`,
        `${dayInJapanese}から、プランが「${name}」（${priceInJapanese}）に変わります。`,
      ]
    case 'resumed':
      return [
        `From ${day} on you pay for the plan “${name}” again: ${price}.`,
        `${dayInJapanese}から、プラン「${name}」（${priceInJapanese}）のお支払いが再開します。`,
      ]
  }
}

export function notifyOfPlan(world: World, groupId: string, notice: PlanNotice) {
  const {communityName = '', iconUrl} = readGroup(world.database, groupId) ?? {}
  notifyPeople(world, {
    body: describe(notice),
    channelId: 'miscellaneousImportant',
    communityId: groupId,
    deepLink:
      notice.reason === 'invited'
        ? ZorviLinks.GroupPage(groupId)
        : ZorviLinks.MyAccount_GroupSettings_Membership(groupId),
    inboxId: `membership_${groupId}`,
    inboxPicture: {imageAlt: communityName, imageUri: iconUrl},
    isMailedTo: () => true,
    isVital: notice.reason !== 'invited' && notice.reason !== 'offered',
    notificationType: 'Membership_TierChanged',
    title: communityName,
    userIds: notice.userIds,
  })
}
