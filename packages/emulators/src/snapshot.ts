import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import {join} from 'node:path'
import type {World, WorldSnapshot} from './World.ts'

const saveDelay = 300

/** Keeps a world in a folder: one JSON file, and each uploaded file's bytes under its token. */
export function createSnapshotFolder(folder: string, world: World) {
  const file = join(folder, 'world.json')
  const uploads = join(folder, 'uploads')
  let timer: NodeJS.Timeout | null = null

  const load = () => {
    if (!existsSync(file)) return false
    try {
      const text = readFileSync(file, 'utf8')
      const {storageOrigin}: WorldSnapshot = JSON.parse(text)
      // Stored picture addresses follow the process to another host or port.
      const snapshot: WorldSnapshot = JSON.parse(
        storageOrigin ? text.replaceAll(storageOrigin, world.storageOrigin) : text,
      )
      world.restore({
        ...snapshot,
        files: snapshot.files.map(stored => ({
          ...stored,
          bytes: readFileSync(join(uploads, stored.token)),
        })),
      })
      return true
    } catch (error) {
      const spoiled = `${file}.unreadable-${Date.now()}`
      renameSync(file, spoiled)
      world.clear()
      console.error(`The stored data could not be read. It was set aside as ${spoiled}`, error)
      return false
    }
  }

  const save = () => {
    if (timer) clearTimeout(timer)
    timer = null
    const {files, ...rest} = world.snapshot()
    mkdirSync(uploads, {recursive: true})
    const kept = new Set(readdirSync(uploads))
    for (const {bytes, token} of files) {
      if (!kept.delete(token)) writeFileSync(join(uploads, token), bytes)
    }
    const text = JSON.stringify({
      ...rest,
      files: files.map(stored => ({...stored, bytes: undefined})),
    })
    // Written beside the old one first: a crash in between leaves one whole file.
    writeFileSync(`${file}.new`, text)
    renameSync(`${file}.new`, file)
    for (const token of kept) rmSync(join(uploads, token))
  }

  /** From here on every change reaches the disk soon, and `save` writes what is still open. */
  const follow = () => {
    world.onChange(() => {
      timer ??= setTimeout(save, saveDelay)
    })
  }
  return {follow, load, save}
}
