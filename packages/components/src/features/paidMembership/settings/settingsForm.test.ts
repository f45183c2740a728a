import {describeLaunch, describeNewDues, findObstacle, readTrialDays} from './launchRules'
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

it('starts a group without settings as supporting, with the usual message', () => {
  const roles = [{benefits: {paidMembershipExempt: true}, id: 'crew'}, {id: 'other'}]
  expect(toSettingsForm(null, roles, 'Support us!')).toEqual({
    exemptRoleIds: ['crew'],
    freeTrialNumDays: 0,
    leaderMessage: 'Support us!',
    membershipType: 'supporting',
  })
})

it.each([
  ['the stored text keeps its author', {}, stored, {authorId: 'ann', body: 'Sing!'}],
  ['a new one is by its writer', {leaderMessage: 'Hum!'}, stored, {authorId: 'ben', body: 'Hum!'}],
  ['the usual one as well', {}, null, {authorId: 'ben', body: 'Support us!'}],
  ['none where dues are required', {membershipType: 'required'}, stored, {}],
])('message: %s', (_, changes, settings, leaderMessage) =>
  expect(update(changes, settings).leaderMessage).toEqual(leaderMessage),
)

it('offers a trial only where dues are required, and says nothing of unknown roles', () => {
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
])('reads "%s" as %i days', (text, days) => expect(readTrialDays(text)).toBe(days))

const ready = {isAccountLinked: true, isActive: false, isMessageValid: true, isValid: true}
it.each([
  [{}, undefined],
  [{isAccountLinked: false, isValid: false}, 'memberships:bankAccountRequiredBody'],
  [{isValid: false}, 'memberships:youMustHaveTierToLaunch'],
  [{isActive: true, isValid: false}, 'memberships:youMustHaveTierToSave'],
  [{isMessageValid: false}, 'memberships:messageError'],
])('with %o the launch is stopped by %s', (facts, body) =>
  expect(findObstacle({...ready, ...facts})?.[1]).toBe(body),
)

it.each([
  ['supporting', 7, 'memberships:yourMembershipWillGoLive'],
  ['required', 14, 'memberships:launchPaidMembershipBodyWithTrial'],
  ['required', 0, 'memberships:launchPaidMembershipBody'],
])('tells what launching "%s" with %i days means', (type, days, text) =>
  expect(describeLaunch(type, days)).toBe(text),
)

const leader = {roleBenefits: {paidMembershipExempt: true}, userRoleIds: ['admin']}
const required = {
  exemptRoleIds: ['admin'],
  freeTrialNumDays: 0,
  membershipType: 'required',
} as const
it.each([
  ['nothing new', {}, {membershipType: 'required'}, []],
  ['that members pay now', {}, {}, ['memberships:duesBegin']],
  ['no dues of a draft', {}, {active: false}, []],
  [
    'a leader that they lose their own exemption',
    {exemptRoleIds: ['crew']},
    {membershipType: 'required'},
    ['memberships:duesForYouToo'],
  ],
  [
    'nothing of exemptions that are not known',
    {exemptRoleIds: undefined},
    {membershipType: 'required'},
    [],
  ],
])('a save tells %s', (_, changes, settings, texts) =>
  expect(
    describeNewDues({
      communityState: leader,
      form: {...required, ...changes},
      settings: {...stored, ...settings},
    }),
  ).toEqual(texts),
)
