import {openChat} from '../chat/openChat.ts'
import type {Benefit} from '../content/benefits.ts'
import {samplePageAddress} from '../content/webPages.ts'
import {DAY} from '../durations.ts'
import type {World} from '../World.ts'
import {eventPicturePath} from './pictures/sampleImages.ts'
import {samplePeople} from './samplePeople.ts'

const runners = 'sample-runners'
const exchange = 'sample-exchange'
const waiverId = 'sample-exchange-waiver'

const firstText = `1. 会の活動には、自己責任で参加します。
2. お互いの間違いを笑わず、ゆっくり待ちます。

I take part at my own risk and treat everybody, and their mistakes, with patience.`
const secondText = `${firstText}

3. 会で撮影した写真を会員に共有することに同意します。

I agree that photos taken during the exchange may be shown to its members.`

/** Adds a waiver with an earlier version, a network of groups, benefits, pages and feedback. */
export function addSampleContent(world: World) {
  const {database, storageOrigin} = world
  const {leader, member} = samplePeople
  const now = Date.now()
  const people = Object.keys(database.read<object>(`communityActiveMembers/${exchange}`) ?? {})
  const waiver = {
    body: secondText,
    documentId: waiverId,
    timestampCreated: now - 100 * DAY,
    timestampLastUpdated: now - 6 * DAY,
    title: 'Waiver',
    version: 2,
  }
  const signed = people.map(userId => [userId, userId === member.userId ? 1 : 2] as const)
  database.write({
    [`eSignDocuments/byCommunity/${exchange}/${waiverId}`]: waiver,
    ...Object.fromEntries(
      signed.flatMap(([userId, version]) => {
        const signatureId = `${waiverId}-${userId}`
        const timestampCreated = now - (version === 1 ? 90 : 5) * DAY
        return [
          [
            `eSignatures/${signatureId}`,
            {
              communityId: exchange,
              document: {...waiver, body: version === 1 ? firstText : secondText, version},
              documentId: waiverId,
              timestampCreated,
              userId,
            },
          ],
          [`eSignatureSummaries/byUser/${userId}/${waiverId}`, {signatureId, version}],
          [
            `eSignatureSummaries/byGroup/${exchange}/${waiverId}/${userId}`,
            {timestampLastUpdated: timestampCreated, version},
          ],
        ]
      }),
    ),
  })

  const network = 'sample-waterfront'
  database.write({
    [`networks/${network}`]: {
      communityIds: {[exchange]: true, [runners]: true},
      visibleName: 'Waterfront groups',
    },
    [`userSettings/${leader.userId}/networks/${network}`]: true,
  })

  const benefits: Record<string, Benefit> = {
    'sample-benefit-coffee': {
      communityId: runners,
      description:
        'Show your wet shoes at the counter of the Pier Café, any morning before nine.\n\n· not on public holidays\n· one cup per person (worth $4.50)',
      discount: {code: 'WETSHOES', description: 'Second cup free'},
      imageUrl: storageOrigin + eventPicturePath('coffee'),
      name: 'Coffee at the Pier Café',
      url: 'https://example.com/pier-cafe',
    },
    'sample-benefit-shoes': {
      communityId: runners,
      description:
        'For those who plan our routes: the shop on Quay Street lends test pairs for a week.',
      discount: {code: 'PACESETTER', description: '20% off'},
      name: 'Running shoes to try',
      roleIds: {'sample-captains': true},
      type: 'exclusive',
      url: 'https://example.com/quay-street-running?from=harbour',
    },
    'sample-benefit-lockers': {
      communityId: runners,
      description: 'Two lockers at the old ferry pier are ours. Ask in the chat for the key.',
      name: 'Lockers at the pier',
      url: '',
    },
  }
  for (const [index, [benefitId, benefit]] of Object.entries(benefits).entries()) {
    database.write({[`benefits/${benefitId}`]: {...benefit, order: index + 1}})
    const {imageUrl, name} = benefit
    openChat(
      database,
      {chatType: 'chatBenefit', communityId: runners, imageUrl: imageUrl ?? undefined, name},
      {threadId: benefitId, userIds: []},
    )
  }

  const pages = {
    'sample-page-routes': {
      body: 'The lighthouse loop is flat and lit.\nThe canal path closes when the lock bridge opens.\n\nThe hill is for Saturdays ⛰️https://example.com/hill?unit=km&from=pier#profile, and the rest is on www.example.com/routes.',
      heroImageUrl: storageOrigin + eventPicturePath('track'),
      link: samplePageAddress(world, 'harbour-runners'),
      title: 'Our routes, and when to run them',
    },
    'sample-page-rain': {
      body: 'We run in the rain. We don’t run in a storm:\n\n1. Look here at 5 a.m.\n2. Not sure? Call (202) 555-0101\n3. 雨でも走ります。台風の日は中止です。',
      link: 'https://example.com/weather/harbour',
      title: 'When it rains',
    },
  }
  for (const [index, [pageId, page]] of Object.entries(pages).entries()) {
    const time = now - (index + 2) * 9 * DAY
    database.write({
      [`documents/${pageId}`]: {
        communityId: runners,
        creationTimestamp: time,
        lastModifiedTimestamp: time,
        ownerId: leader.userId,
        ...page,
      },
    })
  }

  const feedback = [
    {
      rating: 5,
      testimonialText: 'The friendliest start of any week.',
      userId: 'sample-neighbour-04',
    },
    {
      anonymous: true,
      rating: 3,
      testimonialText: 'Could we start ten minutes later?',
      userId: 'anonymous',
    },
  ]
  for (const [index, given] of feedback.entries()) {
    const feedbackId = `sample-feedback-${index + 1}`
    database.write({
      [`communityFeedback/${runners}/${feedbackId}`]: {
        ...given,
        communityId: runners,
        createdAt: now - (index + 1) * 3 * DAY,
        feedbackId,
        permissionToReuse: true,
        target: {communityName: 'Harbour Morning Runners'},
        type: 'community',
      },
    })
  }
}
