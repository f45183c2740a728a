import {isRecord, isText} from '../checks.ts'
import {audienceOf, mayKeepPage, mayPlace} from '../content/benefits.ts'
import type {Page} from '../content/pages.ts'
import {readWaivers} from '../content/waivers.ts'
import {isAdmitted} from '../records/admission.ts'
import {
  both,
  clearing,
  either,
  isServerTime,
  leader,
  member,
  nobody,
  self,
  signedIn,
  text,
  written,
} from './conditions.ts'
import type {AccessRequest, AccessRule, Condition} from './conditions.ts'

const isServerStep = (value: unknown) =>
  isRecord(value) && isRecord(value['.sv']) && value['.sv'].increment === 1

/**
 * A group has one waiver: a second one would be asked for, but never offered. Phones know by its id what
 * somebody has signed, so that no two groups share one.
 */
const ofOnlyWaiver: Condition = ({group, ids: {document = ''}, world: {database}}) => {
  const waivers = readWaivers(database, group)
  if (document in waivers) return true
  const others = database.read<Record<string, object>>('eSignDocuments/byCommunity') ?? {}
  const isTaken = Object.values(others).some(ofGroup => document in ofGroup)
  return Object.keys(waivers).length === 0 && !isTaken
}
/** Whoever has signed a version has signed no later one: it never falls. */
const risingVersion: Condition = ({group, ids: {document = ''}, value, world}) => {
  const {version = 0} = readWaivers(world.database, group)[document] ?? {}
  return isServerStep(value) || (Number.isInteger(value) && Number(value) >= version)
}
const waiver = 'eSignDocuments/byCommunity/$group/$document'
const author = both(leader, ofOnlyWaiver)

const ofOwnSignature: Condition = ({ids: {signature = ''}, person, world}) =>
  person !== null && world.database.read(`eSignatures/${signature}/userId`) === person.userId

const readPage = ({ids: {page = ''}, world}: AccessRequest) =>
  world.database.read<Page>(`documents/${page}`)

const pageReader: Condition = request => {
  const {person, world} = request
  const page = readPage(request)
  // Whoever follows one that is gone hears just that.
  if (!page) return signedIn(request)
  return audienceOf(world.database, page).some(
    groupId =>
      person !== null &&
      (isAdmitted(world.database, groupId, person.userId) || leader({...request, group: groupId})),
  )
}
const placesPage = ({person, world}: AccessRequest, page: Page) =>
  person !== null && mayPlace(world.database, person.userId, page, 'pagesWrite')
const pageKeeper: Condition = request => {
  const page = readPage(request)
  const {person, world} = request
  return page !== null && person !== null && mayKeepPage(world.database, person.userId, page)
}
const pageFields = ['body', 'communityId', 'heroImageUrl', 'link', 'networkId', 'ownerId', 'title']
/** A page of one's own, or the same once more: clients repeat what they got no answer to. */
const newPage: Condition = request => {
  const {person, value} = request
  if (!isRecord(value) || value.ownerId !== person?.userId) return false
  const known: Record<string, unknown> | null = readPage(request)
  const isSame = (field: string) => (known?.[field] ?? null) === (value[field] ?? null)
  if (known && !pageFields.every(isSame)) return false
  return placesPage(request, value) && !('linkPreview' in value)
}
const newHome =
  (field: 'communityId' | 'networkId'): Condition =>
  request =>
    request.value === null ||
    (isText(request.value) && placesPage(request, {[field]: request.value}))

const ownSurvey: Condition = ({ids: {response = ''}, person, value, world}) =>
  isRecord(value) &&
  value.userId === person?.userId &&
  world.database.read(`npsSurveys/${response}`) === null

export const contentAccess: readonly AccessRule[] = [
  // Whoever registers for an event may be asked to sign before they join.
  ['eSignDocuments/byCommunity/$group', signedIn, nobody],
  [`${waiver}/body|documentId|title`, signedIn, both(author, written(isText))],
  [
    `${waiver}/timestampCreated|timestampLastUpdated`,
    signedIn,
    both(author, written(isServerTime)),
  ],
  [`${waiver}/version`, signedIn, both(author, risingVersion)],
  ['eSignatures/$signature', ofOwnSignature, nobody],
  ['eSignatureSummaries/byUser/$user', self, nobody],
  ['eSignatureSummaries/byGroup/$group', leader, nobody],
  ['eventFeedback/$event/$user', self, nobody],
  ['communityFeedback/$group', leader, nobody],
  ['npsSurveys/$response', nobody, both(signedIn, ownSurvey)],
  ['communityContent/$group', member, nobody],
  ['documents/$page', pageReader, either(both(pageKeeper, clearing), newPage)],
  ['documents/$page/body|heroImageUrl|link|title', pageReader, both(pageKeeper, text)],
  ['documents/$page/lastModifiedTimestamp', pageReader, pageKeeper],
  ['documents/$page/communityId', pageReader, both(pageKeeper, newHome('communityId'))],
  ['documents/$page/networkId', pageReader, both(pageKeeper, newHome('networkId'))],
]
