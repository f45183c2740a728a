import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {localTime} from '../events/clock.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import {readGroup} from '../records/groups.ts'
import type {Told} from '../records/readerLanguage.ts'
import type {World} from '../World.ts'
import type {Plan} from './paymentRecords.ts'
import {describePrice} from './priceTexts.ts'

/**
 * "invited" are those from outside, who join with the plan; "resumed" are those who need not pay for it
 * any longer.
 */
type Way = 'invited' | 'moved' | 'offered' | 'resumed'

export type PlanNews = {
  plan: Plan
  /** the first day that is paid: of those who are moved, or pay again */
  startsAt?: number
  userIds: string[]
  way: Way
  zone: string
}

/** Whoever will be charged hears from when on they pay what. */
function describe({plan, startsAt = 0, way, zone}: PlanNews): Told {
  if (way === 'invited' || way === 'offered') {
    return [
      `The membership plan “${plan.name}” is ready for you.`,
      `メンバーシッププラン「${plan.name}」に加入できます。`,
    ]
  }
  const [price, priceInJapanese] = describePrice(plan)
  const day = (language: string) =>
    localTime(startsAt, zone).toPlainDate().toLocaleString(language, {dateStyle: 'long'})
  return way === 'moved'
    ? [
        `From ${day('en-US')} on you are on the plan “${plan.name}”: ${price}.`,
        `${day('ja-JP')}から、プランが「${plan.name}」（${priceInJapanese}）に変わります。`,
      ]
    : [
        `From ${day('en-US')} on you pay for the plan “${plan.name}” again: ${price}.`,
        `${day('ja-JP')}から、プラン「${plan.name}」（${priceInJapanese}）のお支払いが再開します。`,
      ]
}

export function tellOfPlan(world: World, groupId: string, news: PlanNews) {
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
