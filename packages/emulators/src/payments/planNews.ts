import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import {readGroup} from '../records/groups.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import type {World} from '../World.ts'
import type {Plan} from './paymentRecords.ts'
import {describeDay} from './dayTexts.ts'
import {describePrice} from './priceTexts.ts'

/**
 * "invited" are those from outside, who join with the plan; "chosen" had a plan chosen that they pay for the
 * first time; "kept" hear that a move to another plan was taken back; "resumed" are exempt no longer.
 */
type Way = 'chosen' | 'invited' | 'kept' | 'moved' | 'offered' | 'resumed'

export type PlanNews = {
  /** charged once, with the first payment */
  fee?: number
  plan: Plan
  /** the first day that is paid: of those who are charged */
  startsAt?: number
  userIds: string[]
  way: Way
  zone: string
}

/** Whoever will be charged hears from when on they pay what. */
function describe({fee, plan, startsAt = 0, way, zone}: PlanNews): BilingualText {
  const {name} = plan
  const [price, priceInJapanese] = describePrice(plan, fee)
  const [day, dayInJapanese] = describeDay(startsAt, zone)
  switch (way) {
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

export function notifyOfPlan(world: World, groupId: string, news: PlanNews) {
  const {communityName = '', iconUrl} = readGroup(world.database, groupId) ?? {}
  notifyPeople(world, {
    body: describe(news),
    channelId: 'miscellaneousImportant',
    communityId: groupId,
    deepLink:
      news.way === 'invited'
        ? ZorviLinks.GroupPage(groupId)
        : ZorviLinks.MyAccount_GroupSettings_Membership(groupId),
    inboxId: `membership_${groupId}`,
    inboxPicture: {imageAlt: communityName, imageUri: iconUrl},
    notificationType: 'Membership_TierChanged',
    title: communityName,
    userIds: news.userIds,
  })
}
