import {
  chooseReminder,
  chooseSentBanner,
  InAppNotificationType,
} from '@/features/notifications/banner/chooseBanner'
import {decideIfWaiverIsDue} from '@/model/content/waivers/useShouldShowWaiver'
import {findUnsigned} from '@/model/content/waivers/waiverSelectors'
import {isRoleMissing, toBenefitFields, toBenefitForm} from './benefits/benefitForm'
import {trackedLink} from './benefits/trackedLink'

describe('waivers', () => {
  const profile = {communityId: 'g', eSignDocuments: {w: {version: 2}}}

  it.each([
    ['a signature of an older version', {w: {version: 1}}, {}, ['w']],
    ['a signature of the current version', {w: {version: 2}}, {}, []],
    ['a newer document than in the group profile', {w: {version: 2}}, {w: {version: 3}}, ['w']],
    ['a document without a mandatory version', {w: {version: 2}}, {x: {version: 0}}, []],
  ])('finds unsigned documents with %s', (_, summary, documents, unsigned) => {
    expect(findUnsigned({documents, profile, summary})).toEqual(unsigned)
  })

  it('doesn’t require a signature while loading or while the user is in the group', () => {
    const here = {communityId: 'g', isEnabled: true, isStaff: false}
    const start = {communityId: '', isDue: false}
    expect(decideIfWaiverIsDue(start, {...here, unsigned: undefined}).isDue).toBe(false)
    const stopped = decideIfWaiverIsDue(start, {...here, unsigned: ['w']})
    expect(stopped.isDue).toBe(true)
    const inside = decideIfWaiverIsDue(stopped, {...here, unsigned: []})
    // A new version is required at the next visit.
    expect(decideIfWaiverIsDue(inside, {...here, unsigned: ['w']}).isDue).toBe(false)
    const away = decideIfWaiverIsDue(inside, {...here, isEnabled: false, unsigned: ['w']})
    expect(decideIfWaiverIsDue(away, {...here, unsigned: ['w']}).isDue).toBe(true)
  })
})

describe('benefits', () => {
  const benefit = {
    benefitId: 'b',
    discount: {description: '20% off'},
    name: 'Shoes',
    roleIds: {captains: true},
    type: 'exclusive',
  }

  it('keeps the code and roles if the editor can’t see them', () => {
    const fields = toBenefitFields(toBenefitForm(benefit), 'g')
    expect(Object.keys(fields)).not.toEqual(expect.arrayContaining(['discount']))
    expect(fields).not.toHaveProperty('roleIds')
  })

  it.each([
    [{showDiscount: false}, null, null],
    [{showRoleSelector: false}, {code: 'X', description: '20% off'}, null],
    [{}, {code: 'X', description: '20% off'}, 'exclusive'],
  ])('is exclusive only with a code and roles, given %j', (changes, discount, type) => {
    const form = {...toBenefitForm(benefit), code: 'X', isCodeHidden: false, ...changes}
    expect(isRoleMissing(form)).toBe(false)
    expect(isRoleMissing({...form, roleIds: []})).toBe(type !== null)
    const fields = toBenefitFields(form, 'g')
    expect(fields).toMatchObject({discount, type})
  })

  it('adds the source to a partner’s link', () => {
    const source = 'source=Zorvi&medium=app&zorvi_group_g'
    expect(trackedLink({communityId: 'g', url: 'https://a.example/x#y'})).toBe(
      `https://a.example/x?${source}#y`,
    )
    expect(trackedLink({communityId: 'g', url: 'https://a.example/?x=1'})).toContain(`&${source}`)
  })
})

describe('banners', () => {
  const day = 24 * 60 * 60 * 1000
  const now = 1000 * day

  it('selects the eligible banner with the highest priority', () => {
    const around = {appVersion: '2.4.1', canReview: false, communityId: 'g', now, os: 'ios'}
    const banners = {
      answered: {id: 'answered', priority: 900, timestampLastInteraction: 1},
      elsewhere: {id: 'elsewhere', priority: 800, trigger: {communityId: 'h'}},
      gone: {id: 'gone', priority: 700, timestampExpiration: now - 1},
      old: {id: 'old', priority: 600, trigger: {appVersion: '<2.4.0'}},
      returning: {
        id: 'returning',
        priority: 20,
        timestampLastInteraction: now - 8 * day,
        trigger: {rateLimitDays: 7},
      },
      plain: {id: 'plain', priority: 10},
    }
    expect(chooseSentBanner(banners, around)?.id).toBe('returning')
  })

  const calm = {
    accountCreatedAt: 0,
    areImpressionsLoaded: true,
    hasIncompletePayments: false,
    isSurveyDue: false,
    membershipStatus: 'none',
    now,
    releasedAt: now - 30 * day,
    trialEnd: 0,
    whatsNewSeenAt: 0,
  }
  it.each([
    [{}, 'NONE'],
    [{hasIncompletePayments: true, isSurveyDue: true}, 'INCOMPLETE_PAYMENTS'],
    [{membershipStatus: 'past_due'}, 'MEMBERSHIP_PAST_DUE'],
    [{isSurveyDue: true, membershipSeenAt: now - 1, membershipStatus: 'past_due'}, 'NPS_SURVEY'],
    [{membershipStatus: 'trialing', trialEnd: now + 5 * day}, 'MEMBERSHIP_FREE_TRIAL_REMINDER'],
    [{releasedAt: now - day}, 'WHATS_NEW'],
    [{releasedAt: now - day, whatsNewSeenAt: now}, 'NONE'],
    [{areImpressionsLoaded: false, isSurveyDue: true}, 'NONE'],
  ] as const)('selects the most important reminder for %j', (changes, type) => {
    expect(chooseReminder({...calm, ...changes})).toBe(InAppNotificationType[type])
  })
})
