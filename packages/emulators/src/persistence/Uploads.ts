import {existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync} from 'node:fs'
import {join} from 'node:path'

/** The contents of uploaded files, on disk under their tokens. */
export class Uploads {
  private readonly folder: string

  constructor(folder: string) {
    this.folder = folder
  }

  exist() {
    return existsSync(this.folder)
  }

  /** Returns false if the file already exists. */
  write(token: string, bytes: Buffer) {
    const path = join(this.folder, token)
    if (existsSync(path)) return false
    mkdirSync(this.folder, {recursive: true})
    // Writes to a temporary name first, so that an interrupted write leaves no partial file.
    const draft = `${path}.new`
    try {
      writeFileSync(draft, bytes)
      renameSync(draft, path)
    } catch (error) {
      rmSync(draft, {force: true})
      throw error
    }
    return true
  }

  /** Logs a missing file and returns null. */
  read(token: string, name: string) {
    try {
      return readFileSync(join(this.folder, token))
    } catch (error) {
      console.error(`The stored file ${name} is missing: ${(error as Error).message}`)
      return null
    }
  }

  delete(token: string) {
    try {
      rmSync(join(this.folder, token), {force: true})
    } catch (error) {
      console.error(`A file could not be deleted: ${(error as Error).message}`)
    }
  }
}
