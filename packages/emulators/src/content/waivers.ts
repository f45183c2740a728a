import type {ESignDocument} from '../../../components/src/model/content/waivers/waiverRecords.ts'
import type {Database} from '../database/Database.ts'
import type {DatabaseTrigger} from '../World.ts'

const waiversPath = (groupId: string) => `eSignDocuments/byCommunity/${groupId}`

export const readWaivers = (database: Database, groupId: string) =>
  database.read<Record<string, ESignDocument>>(waiversPath(groupId)) ?? {}

/** Copies the current versions of a group's waivers to its public profile. */
export const onWaiversChanged: DatabaseTrigger = ({database}, paths) => {
  const groups = new Set<string>()
  for (const [area, list, groupId] of paths) {
    if (area === 'eSignDocuments' && list === 'byCommunity' && groupId) groups.add(groupId)
  }
  for (const groupId of groups) {
    const versions = Object.entries(readWaivers(database, groupId)).map(([id, {version = 0}]) => [
      id,
      {version},
    ])
    database.write({
      [`communityProfiles/${groupId}/eSignDocuments`]: Object.fromEntries(versions),
    })
  }
}
