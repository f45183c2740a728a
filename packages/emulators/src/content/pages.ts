import type {PageRecord} from '../../../components/src/model/content/pages/pageRecord.ts'
import {newKey} from '../ids.ts'
import type {DatabaseTrigger} from '../World.ts'
import {listAudienceGroups} from './benefits.ts'
import {describeLink} from './webPages.ts'

export type Page = PageRecord

const listPath = (groupId: string) => `communityContent/${groupId}/documents`

/** Lists a page in each group that can see it, and tells devices to remove it in the others. */
export const onPagesChanged: DatabaseTrigger = (world, paths) => {
  const {database} = world
  const pages = new Set<string>()
  for (const [area, pageId] of paths) if (area === 'documents' && pageId) pages.add(pageId)
  for (const pageId of pages) {
    const page = database.read<Page>(`documents/${pageId}`)
    const groups = page ? listAudienceGroups(database, page) : []
    const lists = database.read<Record<string, {documents?: object}>>('communityContent') ?? {}
    const formerGroups = Object.keys(lists).filter(
      groupId => pageId in (lists[groupId]?.documents ?? {}) && !groups.includes(groupId),
    )
    const linkPreview = page && describeLink(world, page.link ?? '')
    const isPreviewCurrent = page?.linkPreview?.url === linkPreview?.url
    database.write({
      ...(!isPreviewCurrent && {[`documents/${pageId}/linkPreview`]: linkPreview}),
      ...Object.fromEntries(groups.map(groupId => [`${listPath(groupId)}/${pageId}`, true])),
      ...Object.fromEntries(formerGroups.map(groupId => [`${listPath(groupId)}/${pageId}`, null])),
      ...Object.fromEntries(
        formerGroups.map(groupId => [
          `deletions/communityScoped/${groupId}/${newKey()}`,
          {documentId: pageId, timestamp: Date.now(), type: 'DOCUMENT'},
        ]),
      ),
    })
  }
}
