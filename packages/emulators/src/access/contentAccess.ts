import {isRecord, isText} from '../checks.ts'
import {listAudienceGroups, canEditPage, canAddContent} from '../content/benefits.ts'
import type {Page} from '../content/pages.ts'
import {readWaivers} from '../content/waivers.ts'
import {isAdmitted} from '../records/admission.ts'
import {
  allOf,
  isDeletion,
  anyOf,
  isServerTimestamp,
  leader,
  member,
  nobody,
  self,
  signedIn,
  isTextOrNull,
  valueMatches,
} from './conditions.ts'
import type {AccessRequest, AccessRule, Condition} from './conditions.ts'

const isServerIncrement = (value: unknown) =>
  isRecord(value) && isRecord(value['.sv']) && value['.sv'].increment === 1

/**
 * A group has at most one waiver: members would have to sign a second one, but the app never shows it.
 * Waiver ids are unique across groups, because devices store signatures by waiver id.
 */
const isOnlyWaiver: Condition = ({group, ids: {document = ''}, world: {database}}) => {
  const waivers = readWaivers(database, group)
  if (document in waivers) return true
  const others = database.read<Record<string, object>>('eSignDocuments/byCommunity') ?? {}
  const isTaken = Object.values(others).some(groupWaivers => document in groupWaivers)
  return Object.keys(waivers).length === 0 && !isTaken
}
/** The version never decreases: a lower one would count as signed by everybody who signed a later one. */
const isNotOlderVersion: Condition = ({group, ids: {document = ''}, value, world}) => {
  const {version = 0} = readWaivers(world.database, group)[document] ?? {}
  return isServerIncrement(value) || (Number.isInteger(value) && Number(value) >= version)
}
const waiver = 'eSignDocuments/byCommunity/$group/$document'
const waiverAuthor = allOf(leader, isOnlyWaiver)

const isOwnSignature: Condition = ({ids: {signature = ''}, person, world}) =>
  person !== null && world.database.read(`eSignatures/${signature}/userId`) === person.userId

const readPage = ({ids: {page = ''}, world}: AccessRequest) =>
  world.database.read<Page>(`documents/${page}`)

const pageReader: Condition = request => {
  const {person, world} = request
  const page = readPage(request)
  // Users who open a link to a deleted page learn that it no longer exists.
  if (!page) return signedIn(request)
  return listAudienceGroups(world.database, page).some(
    groupId =>
      person !== null &&
      (isAdmitted(world.database, groupId, person.userId) || leader({...request, group: groupId})),
  )
}
const canAddPage = ({person, world}: AccessRequest, page: Page) =>
  person !== null && canAddContent(world.database, person.userId, page, 'pagesWrite')
const pageEditor: Condition = request => {
  const page = readPage(request)
  const {person, world} = request
  return page !== null && person !== null && canEditPage(world.database, person.userId, page)
}
const pageFields = ['body', 'communityId', 'heroImageUrl', 'link', 'networkId', 'ownerId', 'title']
/** Allows a user's own new page, and the same page again: clients resend a write if the response was lost. */
const isNewPage: Condition = request => {
  const {person, value} = request
  if (!isRecord(value) || value.ownerId !== person?.userId) return false
  const existing: Record<string, unknown> | null = readPage(request)
  const isSame = (field: string) => (existing?.[field] ?? null) === (value[field] ?? null)
  if (existing && !pageFields.every(isSame)) return false
  return canAddPage(request, value) && !('linkPreview' in value)
}
const canMovePage =
  (field: 'communityId' | 'networkId'): Condition =>
  request =>
    request.value === null ||
    (isText(request.value) && canAddPage(request, {[field]: request.value}))

const isNewSurveyResponse: Condition = ({ids: {response = ''}, person, value, world}) =>
  isRecord(value) &&
  value.userId === person?.userId &&
  world.database.read(`npsSurveys/${response}`) === null

export const contentAccess: readonly AccessRule[] = [
  // Guests of an event may have to sign before they join the group.
  ['eSignDocuments/byCommunity/$group', signedIn, nobody],
  [`${waiver}/body|documentId|title`, signedIn, allOf(waiverAuthor, valueMatches(isText))],
  [
    `${waiver}/timestampCreated|timestampLastUpdated`,
    signedIn,
    allOf(waiverAuthor, valueMatches(isServerTimestamp)),
  ],
  [`${waiver}/version`, signedIn, allOf(waiverAuthor, isNotOlderVersion)],
  ['eSignatures/$signature', isOwnSignature, nobody],
  ['eSignatureSummaries/byUser/$user', self, nobody],
  ['eSignatureSummaries/byGroup/$group', leader, nobody],
  ['eventFeedback/$event/$user', self, nobody],
  ['communityFeedback/$group', leader, nobody],
  ['npsSurveys/$response', nobody, allOf(signedIn, isNewSurveyResponse)],
  ['communityContent/$group', member, nobody],
  ['documents/$page', pageReader, anyOf(allOf(pageEditor, isDeletion), isNewPage)],
  ['documents/$page/body|heroImageUrl|link|title', pageReader, allOf(pageEditor, isTextOrNull)],
  ['documents/$page/lastModifiedTimestamp', pageReader, pageEditor],
  ['documents/$page/communityId', pageReader, allOf(pageEditor, canMovePage('communityId'))],
  ['documents/$page/networkId', pageReader, allOf(pageEditor, canMovePage('networkId'))],
]
