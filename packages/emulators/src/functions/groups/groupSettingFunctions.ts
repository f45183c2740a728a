import {mayReadThread} from '../../chat/chatRights.ts'
import {isPrivate} from '../../chat/threads.ts'
import type {Thread} from '../../chat/threads.ts'
import type {Page} from '../../content/pages.ts'
import {listUpcomingEvents} from '../../events/upcomingEvents.ts'
import {FunctionError} from '../../FunctionError.ts'
import {newKey} from '../../ids.ts'
import {fetchAudiences, pingMailchimp} from '../../mailing/mailchimp.ts'
import {sendDigestPreview} from '../../mailing/weeklyDigest.ts'
import {readGroup} from '../../records/groups.ts'
import {isLeader} from '../../records/membership.ts'
import {readSettings} from '../../records/people.ts'
import {inLanguage, readsJapanese} from '../../records/readerLanguage.ts'
import type {BilingualText} from '../../records/readerLanguage.ts'
import type {Person} from '../../signIn/Accounts.ts'
import type {World} from '../../World.ts'
import {readId, readText, requirePerson} from '../callable.ts'
import type {Call, Callables} from '../callable.ts'
import {requireConfirmedEmail} from '../requireConfirmedEmail.ts'
import {requireLeader, requireMember} from './requireGroup.ts'

/** These calls contain only an API key and no group, so the caller has to lead any group. */
function requireLeaderOfAnyGroup(call: Call) {
  const person = requirePerson(call)
  const {database} = call.world
  const groupIds = Object.keys(readSettings(database, person.userId).communities ?? {})
  if (!groupIds.some(groupId => isLeader(database, groupId, person))) {
    throw new FunctionError('permission-denied', 'Only for group leaders')
  }
}

export const groupSettingFunctions = {
  'community-sendWeeklyDigestEmailPreview': (payload, call) => {
    const {groupId, person} = requireLeader(payload, call)
    const email = requireConfirmedEmail(call, 'mailedPreviews')
    sendDigestPreview(call.world, groupId, {email, userId: person.userId})
    return null
  },

  'mailchimp-fetchAllAudiences': (payload, call) => {
    requireLeaderOfAnyGroup(call)
    return fetchAudiences(call.world, readText(payload, 'apiKey'))
  },

  'mailchimp-ping': async (payload, call) => {
    requireLeaderOfAnyGroup(call)
    await pingMailchimp(call.world, readText(payload, 'apiKey'))
    return null
  },
} satisfies Callables

/** Names of the events, topics and pages that the user can see in a group. */
function listVisibleContent({database}: World, groupId: string, person: Person) {
  const events = listUpcomingEvents(database, groupId, person.userId).map(({event}) => event.name)
  const topics = Object.entries(database.read<Record<string, Thread>>('threads') ?? {})
    .filter(([, thread]) => thread.communityId === groupId && !isPrivate(thread))
    .filter(([threadId, thread]) => mayReadThread({database, person, thread, threadId}))
    .map(([, {name}]) => name)
  const pages = Object.keys(
    database.read<object>(`communityContent/${groupId}/documents`) ?? {},
  ).map(pageId => database.read<Page>(`documents/${pageId}`)?.title)
  return {events, pages, topics}
}

/** Returns names that share a word with the question, or else the first ones. */
function pickMatchingNames(question: string, names: readonly (string | undefined)[]) {
  const words = question.toLowerCase().match(/[\p{L}\p{N}]{4,}/gu) ?? []
  const existingNames = names.filter(name => name !== undefined)
  const matches = existingNames.filter(name =>
    words.some(word => name.toLowerCase().includes(word)),
  )
  return (matches.length > 0 ? matches : existingNames).slice(0, 3).map(name => `**${name}**`)
}

export const groupSettingCreateTypes = {
  /** Fake of an AI assistant: it lists content that the caller can see, and says that it is a placeholder. */
  groupSearchMessage: (payload, call) => {
    const {groupId, person} = requireMember(payload, call)
    const {world} = call
    if (!readGroup(world.database, groupId)?.hasGroupSearch) {
      throw new FunctionError('failed-precondition', 'The group has no assistant')
    }
    const isNew = !readText(payload, 'threadId')
    const threadId = isNew ? newKey() : readId(payload, 'threadId')
    const path = `assistantConversations/${person.userId}/${groupId}/${threadId}`
    if (!isNew && world.database.read(path) === null) {
      throw new FunctionError('permission-denied', 'This conversation belongs to another user')
    }
    const question = readText(payload, 'content')
    const {events, pages, topics} = listVisibleContent(world, groupId, person)
    const isJapanese = readsJapanese(world.database, person.userId)
    const lines: [BilingualText, string[]][] = [
      [['Coming up: ', '今後のイベント：'], pickMatchingNames(question, events)],
      [['People talk about: ', '話題のトピック：'], pickMatchingNames(question, topics)],
      [['To read: ', '読みもの：'], pickMatchingNames(question, pages)],
    ]
    const contentLines = lines.flatMap(([title, names]) =>
      names.length > 0
        ? [inLanguage(title, isJapanese) + names.join(isJapanese ? '、' : ', ')]
        : [],
    )
    const content = [
      inLanguage(
        [
          'I only stand in for the assistant here: I can’t think, but I can point to what the group has.',
          'ここではアシスタントの代わりにお答えしています。考えることはできませんが、グループにあるものをご案内します。',
        ],
        isJapanese,
      ),
      ...contentLines,
    ].join('\n\n')
    const createdAt = Date.now()
    world.database.write({[`${path}/${newKey()}`]: {content: question, createdAt}})
    return {message: {content, createdAt, role: 'assistant'}, threadId}
  },
} satisfies Callables
