import {compileRules} from '../access/compileRules.ts'
import {folderAccess} from '../access/mediaAccess.ts'
import {isAllowed} from '../accessRules.ts'
import {runMigrations} from '../migrations.ts'
import {chatStatePath, findThread} from '../chat/threads.ts'
import {toPath} from '../database/Database.ts'
import {DAY} from '../durations.ts'
import {saveEvent} from '../events/saveEvent.ts'
import {openTestWorld, personOf} from '../testWorld.ts'
import type {AlbumEntry} from './mediaAlbums.ts'
import {downloadUrl, storeFile} from './storedFiles.ts'

// The image library doesn't load in Jest.
jest.mock('../pictures.ts', () => ({
  resizePicture: async (bytes: Buffer) => ({bytes, contentType: 'image/png'}),
}))

const group = 'sample-runners'
const [leader, member, visitor] = ['sample-leader', 'sample-member', 'sample-visitor']
const thumbnailUrl = 'data:image/jpeg;base64,AAAA'

let {call, world} = openTestWorld()
beforeEach(() => {
  ;({call, world} = openTestWorld())
})

const put = (name: string, ownerId: string, contentType = 'image/png') =>
  storeFile(world, {bucket: 'b', bytes: Buffer.from('AAAA'), contentType, name, ownerId})
const fileNames = () => [...world.files.keys()]

it('stores smaller copies of a photo in a chat once, and deletes them with the message', async () => {
  const [sender, threadId] = ['sample-neighbour-11', 'sample-captains-table']
  const thread = findThread(world.database, threadId)!
  const url = downloadUrl(world, put(`privateChats/photos/${threadId}/p1.jpg`, sender))
  const message = {media: {p1: {contentType: 'image/jpeg', url}}, ownerId: sender}
  const request = {message, messageId: 'm1', threadId}
  const countUnread = () =>
    world.database.read<number>(`${chatStatePath(threadId, thread, leader)}/unreadCount`) ?? 0
  const unread = countUnread()
  const send = () => call(sender, 'chat-sendNewMessage', request)
  // The second call repeats the first one, whose response was lost.
  await Promise.all([send(), send()])
  const medium = world.database.read<string>(`chatPhotos/${threadId}/p1/imageMediumRes/url`)
  expect(medium).toContain('p1.jpg.imageMediumRes')
  const stored = world.database.read(`chatMessages/${threadId}/m1/media/p1`)
  expect(stored).toMatchObject({thumbnail: {url: medium}, url})
  expect(countUnread()).toBe(unread + 1)
  world.database.write({
    [`deletions/privateChatScoped/${threadId}/d1`]: {messageId: 'm1', ownerId: sender},
  })
  expect(fileNames()).toEqual([])
})

describe('event album', () => {
  beforeEach(() => {
    const event = {communityId: group, hostUserIds: {[leader]: true}, name: 'Run', timestamp: 1}
    saveEvent(world.database, 'event', event)
  })
  const add = (
    userId: string,
    mediaId: string,
    storagePath = `mediaAlbum/event/${mediaId}`,
    creationTimestamp = Date.now(),
  ) =>
    call(userId, 'api-create', {
      albumId: 'event',
      media: [
        {
          creationTimestamp,
          mediaId,
          storageBucket: 'b',
          storagePath,
          thumbnail: {url: thumbnailUrl},
        },
      ],
      type: 'mediaAlbumEntries',
      uploadSource: 'MediaAlbum',
    })
  const remove = (userId: string, ...mediaIds: string[]) =>
    call(userId, 'api-remove', {albumId: 'event', mediaIds, type: 'mediaAlbumEntries'})
  const fetch = async (userId: string) =>
    (await call(userId, 'api-fetch', {albumId: 'event', limit: 1, type: 'mediaAlbum'})) as {
      entries: AlbumEntry[]
      totalEntryCount: number
    }

  it('stores each entry once, and a video with its thumbnail', async () => {
    expect(await fetch(member)).toMatchObject({entries: [], totalEntryCount: 0})
    put('mediaAlbum/event/video', member, 'video/mp4')
    put('mediaAlbum/event/photo', leader)
    await add(member, 'video')
    await add(member, 'video')
    await add(leader, 'photo')
    const {entries, totalEntryCount} = await fetch(member)
    expect([entries.length, totalEntryCount]).toEqual([1, 2])

    await expect(remove(member, 'photo')).rejects.toMatchObject({code: 'permission-denied'})
    await remove(leader, 'photo')
    expect((await fetch(leader)).entries[0]?.media).toMatchObject({
      imageHighRes: {contentType: 'image/jpeg'},
      ownerId: member,
      video: {contentType: 'video/mp4'},
    })
    await remove(member, 'video')
    expect(fileNames()).toEqual([])
  })

  it('posts two updates in the chat when many people add photos', async () => {
    for (const userId of [leader, member, 'sample-neighbour-01', 'sample-neighbour-02', leader]) {
      put(`mediaAlbum/event/${userId}`, userId)
      await add(userId, userId)
    }
    expect(Object.values(world.database.read<object>('chatUpdates/event') ?? {})).toMatchObject([
      {updateTriggerUserId: leader, updateType: 'media_album_entries_added_by_one'},
      {updateTriggerUserId: member, updateType: 'media_album_entries_added_by_many'},
    ])
  })

  it.each([
    ['of another user', () => put('mediaAlbum/event/m1', leader).name],
    ['from another folder', () => put('avatars/m1', member).name],
    ['that doesn’t exist', () => 'mediaAlbum/event/m1'],
  ])('rejects a file %s', async (_, store) => {
    await expect(add(member, 'm1', store())).rejects.toMatchObject({code: 'permission-denied'})
  })

  it('doesn’t keep a photo at the top because the device’s clock is fast', async () => {
    put('mediaAlbum/event/photo', member)
    await add(member, 'photo', undefined, Date.now() + DAY)
    expect((await fetch(member)).entries[0]?.order).toBeLessThanOrEqual(Date.now())
  })

  it('never shows another user’s file as the smaller copy of a photo', async () => {
    put('mediaAlbum/event/photo', member)
    put('mediaAlbum/event/photo.imageHighRes', leader)
    await add(member, 'photo')
    const ownerIds = new Set([...world.files.values()].map(({ownerId}) => ownerId))
    expect(ownerIds).toEqual(new Set([member]))
  })

  it('deletes photos and chat together with the event', async () => {
    put('mediaAlbum/event/photo', member)
    await add(member, 'photo')
    put('mediaAlbum/event/unlisted', member)
    const message = {content: 'See you there', ownerId: leader}
    await call(leader, 'chat-sendNewMessage', {message, messageId: 'm1', threadId: 'event'})
    const paths = [
      'chatMembers/event',
      'chatMessages/event',
      'mediaAlbums/event',
      `userChatState/event/${leader}/event`,
    ]
    const listExistingPaths = () => paths.filter(place => world.database.read(place) !== null)
    expect(listExistingPaths()).toEqual(paths)
    await call(leader, 'api-remove', {eventId: 'event', type: 'event'})
    expect(listExistingPaths()).toEqual([])
    expect(fileNames()).toEqual([])
  })

  it('discards an upload that is processed after its event was deleted', async () => {
    put('mediaAlbum/event/photo', member)
    const adding = add(member, 'photo')
    await call(leader, 'api-remove', {eventId: 'event', type: 'event'})
    await expect(adding).rejects.toMatchObject({code: 'permission-denied'})
    expect([world.database.read('mediaAlbums/event'), fileNames()]).toEqual([null, []])
  })

  it('can’t be read by users who don’t attend', async () => {
    await expect(fetch(visitor)).rejects.toMatchObject({code: 'permission-denied'})
    await call(visitor, 'events-updateOneRsvp', {
      eventId: 'event',
      rsvpStatus: 'yes',
      userId: visitor,
    })
    expect(await fetch(visitor)).toMatchObject({totalEntryCount: 0})
  })
})

describe('group photo', () => {
  const album = `communityPhotoAlbums/${group}`
  const upload = (refOwnerId: string, owner = refOwnerId) => ({
    refCommunityId: group,
    refOwnerId,
    refPhotoId: 'p1',
    storageBucket: 'b',
    storagePath: put(`uploads/communityPhotos/${group}/p1.png`, owner).name,
  })
  const waitForProcessing = () => new Promise(resolve => setTimeout(resolve, 300))

  it('is published after its upload, and removed from all albums and from storage at once', async () => {
    world.database.write({'uploadMetadata/u1': upload(member)})
    await waitForProcessing()
    const photo = world.database.read(`communityPhotos/${group}/p1`)
    expect(photo).toMatchObject({creationTimestamp: expect.any(Number), ownerId: member})
    world.database.write({[`${album}/best/photos/p1`]: 5})
    const {name} = put(`uploads/communityPhotos/${group}/p10.png`, leader)
    world.database.write({[`${album}/all/photos/p1`]: null})
    expect(world.database.read(`communityPhotos/${group}/p1`)).toBeNull()
    expect(world.database.read(`${album}/best`)).toBeNull()
    // Belongs to another photo whose id starts with the same characters.
    expect(fileNames()).toEqual([`b/${name}`])
  })

  it('is published after a restart if the process ended before', async () => {
    world.database.write({'uploadMetadata/u1': upload(member)})
    const restartedWorld = openTestWorld().world
    restartedWorld.restore(structuredClone(world.snapshot()))
    runMigrations(restartedWorld)
    await waitForProcessing()
    expect(restartedWorld.database.read(`communityPhotos/${group}/p1/ownerId`)).toBe(member)
  })

  it('isn’t published if the user was banned while it was processed', async () => {
    world.database.write({'uploadMetadata/u1': upload(member)})
    await call(leader, 'members-banMember', {communityId: group, memberId: member})
    await waitForProcessing()
    expect(world.database.read(`communityPhotos/${group}/p1`)).toBeNull()
    expect(fileNames()).toEqual([])
  })

  it('gets the size 0 if its record contains an invalid one', async () => {
    const size = {sourceHeight: {a: 1}, sourceWidth: 1}
    world.database.write({'uploadMetadata/u1': {...upload(member), ...size}})
    await waitForProcessing()
    const height = `communityPhotos/${group}/p1/imageHighRes/dimensionsHeight`
    expect(world.database.read(height)).toBe(0)
  })

  it('is published once if its record is sent twice', async () => {
    const record = upload(member)
    world.database.write({'uploadMetadata/u1': record, 'uploadMetadata/u2': record})
    await waitForProcessing()
    world.database.write({'uploadMetadata/u3': record})
    await waitForProcessing()
    const photo = world.database.read<Record<string, {url?: string}>>(`communityPhotos/${group}/p1`)
    const addresses = Object.values(photo ?? {}).flatMap(({url}) => url ?? [])
    const tokens = addresses.map(url => new URL(url).searchParams.get('token'))
    expect(new Set(tokens)).toEqual(new Set([...world.files.values()].map(({token}) => token)))
    expect(addresses).toHaveLength(4)
  })

  it('doesn’t replace another photo with the same id', async () => {
    world.database.write({'uploadMetadata/u1': upload(member)})
    await waitForProcessing()
    world.database.write({'uploadMetadata/u2': upload(leader)})
    world.database.write({'uploadMetadata/u3': {...upload(leader), refPhotoId: 'a.b'}})
    await waitForProcessing()
    expect(world.database.read(`communityPhotos/${group}/p1/ownerId`)).toBe(member)
  })

  it('isn’t created from another user’s file', async () => {
    world.database.write({'uploadMetadata/u1': upload(member, leader)})
    await waitForProcessing()
    expect(world.database.read(`communityPhotos/${group}/p1`)).toBeNull()
  })

  it.each([
    ['a member adds to an album', member, `${album}/best/photos/p1`, 5, true],
    ['a leader can’t add to the album of all photos', leader, `${album}/all/photos/p1`, 5, false],
    ['a leader removes a photo', leader, `${album}/all/photos/p1`, null, true],
    ['a member can’t remove a photo', member, `${album}/best/photos/p1`, null, false],
    ['a non-member can’t add a photo', visitor, `${album}/best/photos/p1`, 5, false],
    [
      'a member records an upload',
      member,
      'uploadMetadata/u1',
      {refCommunityId: group, refOwnerId: member},
      true,
    ],
    [
      'a user can’t record another one’s upload',
      leader,
      'uploadMetadata/u1',
      {refCommunityId: group, refOwnerId: member},
      false,
    ],
    ['a member can’t add a missing photo', member, `${album}/best/photos/p2`, 5, false],
  ])('%s', (_, userId, path, value, isOpen) => {
    world.database.write({[`communityPhotos/${group}/p1/ownerId`]: member})
    expect(isAllowed(world, 'write', toPath(path), personOf(userId), value)).toBe(isOpen)
  })
})

it.each([
  [
    'a private chat, where some photos are older than a participant’s membership',
    'privateChats/photos/sample-captains-table',
  ],
  ['a group’s topics, some of which are private', `communities/${group}/threads`],
  ['a group’s events, some of which are private or drafts', `communities/${group}/events`],
])('doesn’t list the files of %s', (_, folder) => {
  const mayAccess = (operation: 'read' | 'write') =>
    compileRules(folderAccess)(world, operation, folder.split('/'), personOf(member))
  expect([mayAccess('read'), mayAccess('write')]).toEqual([false, true])
})

it.each([
  [`communities/${group}/icon`, leader, member],
  [`communities/${group}/events`, member, visitor],
  [`users/${visitor}/events`, visitor, member],
])('accepts files in %s from %s, but not from %s', (folder, owner, stranger) => {
  const isOpen = compileRules(folderAccess)
  const mayStore = (userId: string) =>
    isOpen(world, 'write', `${folder}/a.png`.split('/'), personOf(userId))
  expect([owner, stranger].map(mayStore)).toEqual([true, false])
})
