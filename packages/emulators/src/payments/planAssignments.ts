import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import {localTime} from '../events/clock.ts'
import {readGroup, zoneOfGroup} from '../records/groups.ts'
import type {Told} from '../records/readerLanguage.ts'
import {zoneOfReader} from '../records/readerZone.ts'
import {findMember} from '../records/membership.ts'
import type {World} from '../World.ts'
import {isLive, readSubscription} from './memberships.ts'
import {readAssignedPlanId, readPaymentSettings} from './paymentRecords.ts'
import type {Plan} from './paymentRecords.ts'
import {describePrice} from './priceTexts.ts'

const root = 'stripe/subscriptions'
const assignmentPath = (groupId: string, userId: string) =>
  `${root}/membershipPlanAssignments/${groupId}/${userId}`

/**
 * Whom an admin puts on another plan pays it from the next period on: nothing is charged today, and a
 * cancelled membership stays cancelled. Those who pay nothing yet are offered the plan alone.
 */
export function followAssignments(world: World, groupId: string, userIds: readonly string[]) {
  const {database} = world
  const plans = readPaymentSettings(database, groupId).membershipPlans ?? {}
  const changes: Record<string, unknown> = {}
  const told = new Map<string, PlanNews>()
  const tell = (userId: string, plan: Plan, way: Way, startsAt?: number) => {
    const zone = (startsAt && zoneOfReader(database, userId)) || zoneOfGroup(database, groupId)
    const key = [plan.id, way, startsAt, zone].join()
    const news = told.get(key) ?? {plan, startsAt, userIds: [], way, zone}
    news.userIds.push(userId)
    told.set(key, news)
  }
  for (const userId of userIds) {
    const plan = plans[readAssignedPlanId(database, groupId, userId) ?? '']
    const subscription = readSubscription(database, groupId, userId)
    // Deleted while an admin chose it: the member would be offered nothing else.
    if (plan && !plan.active) changes[assignmentPath(groupId, userId)] = null
    if (!plan?.active) continue
    if (!isLive(subscription)) {
      tell(userId, plan, findMember(database, groupId, userId) ? 'offered' : 'invited')
      continue
    }
    if (subscription.cancelAtPeriodEnd) continue
    const isHeld = subscription.priceId === plan.id
    if (isHeld) changes[assignmentPath(groupId, userId)] = null
    const nextPlanId = isHeld ? undefined : plan.id
    if (subscription.nextPeriodPriceId === nextPlanId) continue
    for (const path of [`byGroup/${groupId}/${userId}`, `byUser/${userId}/${subscription.id}`]) {
      changes[`${root}/${path}/nextPeriodPriceId`] = nextPlanId ?? null
    }
    if (nextPlanId) tell(userId, plan, 'moved', subscription.currentPeriodEndTimestamp)
  }
  if (Object.keys(changes).length > 0) database.write(changes)
  for (const news of told.values()) tellOfPlan(world, groupId, news)
}

/** "invited" are those from outside, who join with the plan. */
type Way = 'invited' | 'moved' | 'offered'

type PlanNews = {plan: Plan; startsAt?: number; userIds: string[]; way: Way; zone: string}

/** Whoever is moved hears from when on they pay what. */
function describeMove({plan, startsAt = 0, zone}: PlanNews): Told {
  const [price, priceInJapanese] = describePrice(plan)
  const day = (language: string) =>
    localTime(startsAt, zone).toPlainDate().toLocaleString(language, {dateStyle: 'long'})
  return [
    `From ${day('en-US')} on you are on the plan “${plan.name}”: ${price}.`,
    `${day('ja-JP')}から、プランが「${plan.name}」（${priceInJapanese}）に変わります。`,
  ]
}

const tellOfPlan = (world: World, groupId: string, news: PlanNews) => {
  const {plan, userIds, way} = news
  const {communityName = '', iconUrl} = readGroup(world.database, groupId) ?? {}
  notifyPeople(world, {
    body:
      way === 'moved'
        ? describeMove(news)
        : [
            `The membership plan “${plan.name}” is ready for you.`,
            `メンバーシッププラン「${plan.name}」に加入できます。`,
          ],
    channelId: 'miscellaneousImportant',
    communityId: groupId,
    deepLink:
      way === 'invited'
        ? ZorviLinks.GroupPage(groupId)
        : ZorviLinks.MyAccount_GroupSettings_Membership(groupId),
    inboxId: `membership_${groupId}`,
    inboxPicture: {imageAlt: communityName, imageUri: iconUrl},
    notificationType: 'Membership_TierChanged',
    title: communityName,
    userIds,
  })
}
