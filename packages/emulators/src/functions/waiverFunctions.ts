import type {
  ESignature,
  ESignDocument,
} from '../../../components/src/model/content/waivers/waiverRecords.ts'
import {isRecord} from '../checks.ts'
import {readWaivers} from '../content/waivers.ts'
import {FunctionError} from '../FunctionError.ts'
import {newKey} from '../ids.ts'
import {displayName, readSettings} from '../records/people.ts'
import {readId, requirePerson} from './callable.ts'
import type {Callables} from './callable.ts'
import {requireGroup} from './groups/requireGroup.ts'

type Signature = ESignature & {communityId?: string}

const isSameText = (one: ESignDocument | undefined, other: ESignDocument) =>
  one?.body === other.body && one?.title === other.title

export const waiverFunctions = {
  /** Signatures are permanent: they are never changed or deleted. */
  'waivers-saveESignature': (payload, call) => {
    const {userId} = requirePerson(call)
    const {groupId, profile} = requireGroup(payload, call)
    const documentId = readId(payload, 'documentId')
    const {accounts, database} = call.world
    const document = readWaivers(database, groupId)[documentId]
    if (!document) throw new FunctionError('not-found', 'There is no such waiver')
    const {version = 0} = document
    // Rejects the signature if the text has changed since the user read it.
    const displayedDocument = payload.document
    if (
      isRecord(displayedDocument) &&
      (!isSameText(displayedDocument, document) || displayedDocument.version !== version)
    ) {
      throw new FunctionError('failed-precondition', 'The waiver has changed')
    }
    const summary = `eSignatureSummaries/byUser/${userId}/${documentId}`
    const latest = database.read<{signatureId: string; version: number}>(summary)
    const signed = latest && database.read<Signature>(`eSignatures/${latest.signatureId}`)
    const previous = signed?.communityId === groupId ? latest : null
    if (previous && previous.version >= version && isSameText(signed?.document, document))
      return null

    const signatureId = newKey()
    const now = Date.now()
    const signedVersion = Math.max(previous?.version ?? 0, version)
    const {email, phoneNumber} = accounts.get(userId) ?? {}
    database.write({
      [`eSignatureSummaries/byGroup/${groupId}/${documentId}/${userId}`]: {
        timestampLastUpdated: now,
        version: signedVersion,
      },
      [summary]: {signatureId, version: signedVersion},
      [`eSignatures/${signatureId}`]: {
        communityId: groupId,
        communityName: profile.communityName,
        document,
        documentId,
        email,
        fullName: displayName(readSettings(database, userId)),
        phoneNumber,
        timestampCreated: now,
        userId,
      },
    })
    return null
  },
} satisfies Callables
