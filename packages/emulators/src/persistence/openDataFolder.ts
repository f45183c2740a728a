import {accessSync, constants, existsSync, mkdirSync, readFileSync, renameSync} from 'node:fs'
import {join} from 'node:path'
import type {Path} from '../database/Database.ts'
import {MINUTE} from '../durations.ts'
import type {StoredFile, World, WorldSnapshot} from '../World.ts'
import {NotPersistedError, treeList} from './Journal.ts'
import type {Place} from './Journal.ts'
import {RecordFile, splitPlace, toId, toPath, toText} from './RecordFile.ts'
import {persistTree, TreeReader} from './treeRecords.ts'
import {Uploads} from './Uploads.ts'

/** Why no back end can start with this folder, in words for whoever has started it. */
export class DataFolderError extends Error {}

/** What a record tells of a stored file; its bytes lie beside the records. */
type FileRecord = Omit<StoredFile, 'bytes'>

const fileList = 'files'
/** Files that were deleted, whose bytes may still be there if the process ended at that moment. */
const deletedFileList = 'waste'

/** where the app reached stored files in the last run */
const originSetting = 'storageOrigin'
const originPlace = ['settings', originSetting] as const

const names = {json: 'world.json', records: 'world.db', uploads: 'uploads'}

/** As the record file numbers them. */
const [busy, corrupt, notOurs] = [5, 11, 26]
const sqliteErrorCode = (error: unknown) => Number(Object(error).errcode) & 0xff

const isUnreadable = (error: unknown) =>
  error instanceof SyntaxError || [corrupt, notOurs].includes(sqliteErrorCode(error))

/** Anything else is a fault of ours, whose place we want to know. */
const isSystemError = (error: unknown) => Object(error).code !== undefined

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))

/** Moves all of it out of the way; none of it is lost. */
function setAside(folder: string, error: unknown) {
  const place = join(folder, `unreadable-${Date.now()}`)
  mkdirSync(place)
  const {json, records, uploads} = names
  for (const name of [json, records, `${records}-wal`, uploads]) {
    if (existsSync(join(folder, name))) renameSync(join(folder, name), join(place, name))
  }
  console.error(
    `The stored data could not be read (${messageOf(error)}). All of it was set aside in ${place}`,
  )
}

/** Puts the records of an earlier run into an empty world; answers whether there are any. */
function loadRecords(world: World, records: RecordFile, uploads: Uploads) {
  if (!records.isIntact()) throw new SyntaxError('it is damaged')
  const origin = records.find(originPlace)
  if (typeof origin !== 'string') {
    // Somebody's first start failed half-way.
    records.clear()
    return false
  }
  if (origin !== world.storageOrigin) {
    // The addresses of stored pictures follow the process to another host or port.
    records.runTransaction(() => {
      records.replaceText(`${origin}/`, `${world.storageOrigin}/`)
      records.put(toText(originPlace), JSON.stringify(world.storageOrigin))
    })
  }
  const tree = new TreeReader()
  for (const {place, value} of records.all()) {
    const [list, rest] = splitPlace(place)
    if (list === treeList) tree.add(toPath(rest), value)
    else if (list === deletedFileList) uploads.delete(toId(rest))
    else if (list === fileList) {
      const file: FileRecord = JSON.parse(value)
      const bytes = uploads.read(file.token, file.name)
      if (bytes) world.files.set(toId(rest), {...file, bytes})
    } else world.journal.lists.get(list)?.set(toId(rest), JSON.parse(value))
  }
  world.database.load(tree.root)
  return true
}

/** What was kept before there was a record file; it stays as it is. */
function readLegacySnapshot(folder: string, world: World, uploads: Uploads): WorldSnapshot | null {
  const path = join(folder, names.json)
  if (!existsSync(path)) return null
  const text = readFileSync(path, 'utf8')
  const {storageOrigin}: {storageOrigin?: string} = JSON.parse(text)
  const snapshot: Omit<WorldSnapshot, 'files'> & {files: FileRecord[]} = JSON.parse(
    storageOrigin ? text.replaceAll(`${storageOrigin}/`, `${world.storageOrigin}/`) : text,
  )
  const files = snapshot.files.flatMap(file => {
    const bytes = uploads.read(file.token, file.name)
    return bytes ? [{...file, bytes}] : []
  })
  return {...snapshot, files}
}

type Services = {records: RecordFile; uploads: Uploads; world: World}

/** Writes changes down, each step whole. */
const createPersist = (folder: string, {records, uploads, world}: Services) => {
  let lastLoggedAt = 0
  // That of the last run went at the start.
  let hasDeletedFiles = true

  return (places: readonly Place[]) => {
    const writtenTokens: string[] = []
    const deletedTokens: string[] = []

    const persistFile = (id: string) => {
      const file = world.files.get(id)
      const former = records.find([fileList, id]) as FileRecord | undefined
      if (former && former.token !== file?.token) {
        deletedTokens.push(former.token)
        records.put(toText([deletedFileList, former.token]), 'true')
      }
      if (!file) return undefined
      const {bytes, ...record} = file
      if (uploads.write(file.token, bytes)) writtenTokens.push(file.token)
      return record
    }

    try {
      records.runTransaction(() => {
        if (hasDeletedFiles) records.removeBelow(toText([deletedFileList]))
        const paths: Path[] = []
        for (const [list, ...path] of places) {
          const id = path[0] ?? ''
          if (list === treeList) paths.push(path)
          else {
            const value =
              list === fileList ? persistFile(id) : world.journal.lists.get(list)?.get(id)
            if (value === undefined) records.remove(toText([list, id]))
            else records.put(toText([list, id]), JSON.stringify(value))
          }
        }
        persistTree(records, world.database, paths)
      })
    } catch (error) {
      for (const token of writtenTokens) uploads.delete(token)
      // A full disk refuses one after the other: the reason stands there once a minute.
      if (lastLoggedAt < Date.now() - MINUTE) {
        lastLoggedAt = Date.now()
        const reason = isSystemError(error) ? messageOf(error) : error
        console.error(`Nothing can be stored in ${folder}; what people do is refused.`, reason)
      }
      throw new NotPersistedError()
    }
    for (const token of deletedTokens) uploads.delete(token)
    hasDeletedFiles = deletedTokens.length > 0
  }
}

function openRecords(folder: string) {
  mkdirSync(folder, {recursive: true})
  const path = join(folder, names.records)
  // Opening what may not be changed would fail with "disk I/O error".
  for (const place of [folder, path]) if (existsSync(place)) accessSync(place, constants.W_OK)
  return new RecordFile(path)
}

const toDataFolderError = (folder: string, error: unknown) =>
  new DataFolderError(
    sqliteErrorCode(error) === busy
      ? `Another back end keeps its data in ${folder}. End it first, or name another folder in EMULATOR_DATA.`
      : `No data can be kept in ${folder}: ${messageOf(error)}`,
  )

/**
 * Keeps an empty world in a folder. First it gets what an earlier run has left there or, in a new one,
 * what `fill` puts in.
 */
export function openDataFolder(folder: string, world: World, fill: (world: World) => void) {
  const uploads = new Uploads(join(folder, names.uploads))
  const open = () => {
    let records: RecordFile | undefined
    try {
      records = openRecords(folder)
      const isLoaded = loadRecords(world, records, uploads)
      const earlier = isLoaded ? null : readLegacySnapshot(folder, world, uploads)
      // New samples beside the photos of somebody else's world: its records are lost.
      if (!isLoaded && !earlier && uploads.exist()) throw new SyntaxError('nothing is in it')
      return {earlier, isLoaded, records}
    } catch (error) {
      records?.close()
      if (!isUnreadable(error)) throw error
      setAside(folder, error)
      world.clear()
      world.settings.clear()
      return {earlier: null, isLoaded: false, records: openRecords(folder)}
    }
  }
  const openOrExplain = () => {
    try {
      return open()
    } catch (error) {
      throw isSystemError(error) ? toDataFolderError(folder, error) : error
    }
  }
  const {earlier, isLoaded, records} = openOrExplain()
  const {journal, settings} = world
  const close = () => {
    journal.persistWith(null)
    records.close()
  }
  journal.persistWith(createPersist(folder, {records, uploads, world}))
  try {
    if (!isLoaded) {
      journal.runTransaction(() => {
        if (earlier) world.restore(earlier)
        else fill(world)
        // By this the next start knows that all of it is there.
        settings.set(originSetting, world.storageOrigin)
      })
    }
  } catch (error) {
    close()
    throw error
  }
  if (earlier) world.print(`The data in ${join(folder, names.json)} was taken over.`)
  return {close, isRestored: isLoaded || earlier !== null}
}
