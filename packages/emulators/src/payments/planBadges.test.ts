import {openFoundedGroup} from '../testWorld.ts'

const price = {amountInCents: 1000, currency: 'usd', interval: 'month', intervalCount: 1}

it('gives subscribers a badge with the name of their plan and the icon of the group', async () => {
  const {call, group, leader, member, world} = await openFoundedGroup()
  const {database} = world
  await call(leader, 'community-updateCommunityProfile', {
    communityId: group,
    communityProfile: {presentmentCurrency: 'usd'},
  })
  database.write({[`stripe/communityToAccountMap/${group}`]: 'acct_walkers'})
  const planId = await call<string>(leader, 'api-create', {
    communityId: group,
    plan: {...price, label: 'Lantern'},
    type: 'membershipPlan',
  })
  const badge = () => database.read(`communityBadges/${group}/${planId}`)
  expect(badge()).toMatchObject({name: 'Lantern', type: 'MembershipTier'})
  const subscription = {
    currentPeriodStartTimestamp: 5,
    id: 'sub',
    priceId: planId,
    status: 'active',
  }
  const held = `stripe/subscriptions/byGroup/${group}/${member}`
  const memberBadges = () => database.read(`communityMembers/${group}/${member}/badges`)
  database.write({[held]: subscription})
  expect(memberBadges()).toEqual({[planId]: {createdAt: 5}})
  await call(leader, 'api-update', {
    communityId: group,
    planId,
    type: 'membershipPlan',
    updates: {label: 'Torch'},
  })
  await call(leader, 'community-updateCommunityProfile', {
    communityId: group,
    communityProfile: {iconUrl: 'https://example.com/icon.png'},
  })
  expect(badge()).toMatchObject({iconUrl: 'https://example.com/icon.png', name: 'Torch'})
  database.write({[`${held}/status`]: 'canceled'})
  expect(memberBadges()).toBeNull()
})
