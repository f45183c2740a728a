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

/** The data folder can't be used; the message explains why. */
export class DataFolderError extends Error {}

/** A stored file without its contents, which are in `Uploads`. */
type FileRecord = Omit<StoredFile, 'bytes'>

const fileList = 'files'
/** Tokens of deleted files. Their contents still exist if the process ended before it removed them. */
const deletedFileList = 'waste'

/** the storage origin of the last run, which stored URLs start with */
const originSetting = 'storageOrigin'
const originPlace = ['settings', originSetting] as const

const names = {json: 'world.json', records: 'world.db', uploads: 'uploads'}

/** SQLite error codes. */
const [busy, corrupt, notADatabase] = [5, 11, 26]
const sqliteErrorCode = (error: unknown) => Number(Object(error).errcode) & 0xff

const isUnreadable = (error: unknown) =>
  error instanceof SyntaxError || [corrupt, notADatabase].includes(sqliteErrorCode(error))

/** Errors of the operating system or SQLite. Others are bugs and are logged with their stack. */
const isSystemError = (error: unknown) => Object(error).code !== undefined

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))

/** Moves unreadable data to a subfolder, so that it can still be repaired. */
function setAside(folder: string, error: unknown) {
  const subfolder = join(folder, `unreadable-${Date.now()}`)
  mkdirSync(subfolder)
  const {json, records, uploads} = names
  for (const name of [json, records, `${records}-wal`, uploads]) {
    if (existsSync(join(folder, name))) renameSync(join(folder, name), join(subfolder, name))
  }
  console.error(
    `The stored data could not be read (${messageOf(error)}). It was moved to ${subfolder}`,
  )
}

/** Loads the records of an earlier run into an empty world. Returns false if there are none. */
function loadRecords(world: World, records: RecordFile, uploads: Uploads) {
  if (!records.isIntact()) throw new SyntaxError('the file is damaged')
  const origin = records.find(originPlace)
  if (typeof origin !== 'string') {
    // The first start was interrupted before all samples were stored.
    records.clear()
    return false
  }
  if (origin !== world.storageOrigin) {
    // Updates stored file URLs when the host or port has changed.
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

/** Reads the JSON file in which earlier versions stored all data. The file isn't changed. */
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

/** Creates the function that stores each transaction in the folder. */
const createPersist = (folder: string, {records, uploads, world}: Services) => {
  let lastLoggedAt = 0
  // True at first, to remove the entries of the last run, whose files were deleted at the start.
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
      // Logged at most once a minute, because a full disk makes every write fail.
      if (lastLoggedAt < Date.now() - MINUTE) {
        lastLoggedAt = Date.now()
        const reason = isSystemError(error) ? messageOf(error) : error
        console.error(`Data can’t be stored in ${folder}. All changes are rejected.`, reason)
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
  // Checked first, because SQLite only reports "disk I/O error" for read-only files.
  for (const place of [folder, path]) if (existsSync(place)) accessSync(place, constants.W_OK)
  return new RecordFile(path)
}

const toDataFolderError = (folder: string, error: unknown) =>
  new DataFolderError(
    sqliteErrorCode(error) === busy
      ? `Another back end is using ${folder}. Stop it first, or set EMULATOR_DATA to another folder.`
      : `Data can’t be stored in ${folder}: ${messageOf(error)}`,
  )

/**
 * Loads the data of a folder into an empty world, or adds the first records with `fill` if the folder is new.
 * From then on, all changes are stored in the folder.
 */
export function openDataFolder(folder: string, world: World, fill: (world: World) => void) {
  const uploads = new Uploads(join(folder, names.uploads))
  const open = () => {
    let records: RecordFile | undefined
    try {
      records = openRecords(folder)
      const isLoaded = loadRecords(world, records, uploads)
      const legacy = isLoaded ? null : readLegacySnapshot(folder, world, uploads)
      // Uploads without records mean that the records were lost.
      if (!isLoaded && !legacy && uploads.exist()) throw new SyntaxError('the file is empty')
      return {isLoaded, legacy, records}
    } catch (error) {
      records?.close()
      if (!isUnreadable(error)) throw error
      setAside(folder, error)
      world.clear()
      world.settings.clear()
      return {isLoaded: false, legacy: null, records: openRecords(folder)}
    }
  }
  const openOrExplain = () => {
    try {
      return open()
    } catch (error) {
      throw isSystemError(error) ? toDataFolderError(folder, error) : error
    }
  }
  const {isLoaded, legacy, records} = openOrExplain()
  const {journal, settings} = world
  const close = () => {
    journal.persistWith(null)
    records.close()
  }
  journal.persistWith(createPersist(folder, {records, uploads, world}))
  try {
    if (!isLoaded) {
      journal.runTransaction(() => {
        if (legacy) world.restore(legacy)
        else fill(world)
        // Written last: its presence shows the next start that the data is complete.
        settings.set(originSetting, world.storageOrigin)
      })
    }
  } catch (error) {
    close()
    throw error
  }
  if (legacy) world.print(`The data in ${join(folder, names.json)} was imported.`)
  return {close, isRestored: isLoaded || legacy !== null}
}
