import {
  describeLaunch,
  describeNewDues,
  findLaunchProblem,
  isInPlan,
  readTrialDays,
} from './launchRules'
import {toSettingsForm, toSettingsUpdates} from './settingsForm'

const stored = {
  active: true,
  freeTrialNumDays: 7,
  leaderMessage: {authorId: 'ann', body: 'Sing!'},
  membershipType: 'supporting',
}
const update = (changes: object, settings: typeof stored | null = stored) =>
  toSettingsUpdates(
    {...toSettingsForm(settings, undefined, 'Support us!'), ...changes},
    {active: true, settings, userId: 'ben'},
  )

it('defaults to a supporting membership with the default message', () => {
  const roles = [{benefits: {paidMembershipExempt: true}, id: 'crew'}, {id: 'other'}]
  expect(toSettingsForm(null, roles, 'Support us!')).toEqual({
    exemptRoleIds: ['crew'],
    freeTrialNumDays: 0,
    leaderMessage: 'Support us!',
    membershipType: 'supporting',
  })
})

it.each([
  ['keeps the author of an unchanged message', {}, stored, {authorId: 'ann', body: 'Sing!'}],
  [
    'makes the editor the author of a changed message',
    {leaderMessage: 'Hum!'},
    stored,
    {authorId: 'ben', body: 'Hum!'},
  ],
  [
    'makes the editor the author of the default message',
    {},
    null,
    {authorId: 'ben', body: 'Support us!'},
  ],
  ['sends no message if dues are required', {membershipType: 'required'}, stored, {}],
])('%s', (_, changes, settings, leaderMessage) =>
  expect(update(changes, settings).leaderMessage).toEqual(leaderMessage),
)

it('sends a trial only if dues are required, and no exemptions while roles are loading', () => {
  expect(update({}).freeTrialNumDays).toBe(0)
  expect(update({membershipType: 'required'}).freeTrialNumDays).toBe(7)
  expect(update({})).not.toHaveProperty('exemptRoleIds')
  expect(update({exemptRoleIds: []}).exemptRoleIds).toEqual([])
})

it.each([
  ['7', 7],
  ['-5', 0],
  ['', 0],
  ['3d', 3],
  ['１４', 14],
])('parses "%s" as %i trial days', (text, days) => expect(readTrialDays(text)).toBe(days))

const ready = {isAccountLinked: true, isActive: false, isMessageValid: true, isValid: true}
it.each([
  [{}, undefined],
  [{isAccountLinked: false, isValid: false}, 'memberships:bankAccountRequiredBody'],
  [{isValid: false}, 'memberships:youMustHaveTierToLaunch'],
  [{isActive: true, isValid: false}, 'memberships:youMustHaveTierToSave'],
  [{isMessageValid: false}, 'memberships:messageError'],
])('with %o, the launch is blocked by %s', (facts, body) =>
  expect(findLaunchProblem({...ready, ...facts})?.[1]).toBe(body),
)

it.each([
  ['supporting', 7, 'memberships:yourMembershipWillGoLive'],
  ['required', 14, 'memberships:launchPaidMembershipBodyWithTrial'],
  ['required', 0, 'memberships:launchPaidMembershipBody'],
])('describes launching "%s" with a trial of %i days', (type, days, text) =>
  expect(describeLaunch(type, days)).toBe(text),
)

const leader = {roleBenefits: {paidMembershipExempt: true}, userRoleIds: ['admin']}
const required = {
  exemptRoleIds: ['admin'],
  freeTrialNumDays: 0,
  membershipType: 'required',
} as const
it.each([
  ['shows no warning if dues were already required', {}, {membershipType: 'required'}, []],
  ['warns that members have to pay now', {}, {}, ['memberships:duesBegin']],
  ['shows no warning for a draft', {}, {active: false}, []],
  [
    'warns leaders who lose their own exemption',
    {exemptRoleIds: ['crew']},
    {membershipType: 'required'},
    ['memberships:duesForYouToo'],
  ],
  [
    'shows no exemption warning while roles are loading',
    {exemptRoleIds: undefined},
    {membershipType: 'required'},
    [],
  ],
])('before saving, %s', (_, changes, settings, texts) =>
  expect(
    describeNewDues({
      communityState: leader,
      form: {...required, ...changes},
      settings: {...stored, ...settings},
    }),
  ).toEqual(texts),
)

it('finds exempt roles whose members keep paying, because they come with a plan', () => {
  const plans = [{}, {roleIds: {crew: true}}]
  expect([['admin', 'crew'], ['admin']].map(ids => isInPlan(ids, plans))).toEqual([true, false])
})
