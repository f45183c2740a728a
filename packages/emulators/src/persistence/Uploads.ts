import {existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync} from 'node:fs'
import {join} from 'node:path'

/** The bytes of stored files: each has its token for a name. */
export class Uploads {
  private readonly folder: string

  constructor(folder: string) {
    this.folder = folder
  }

  exist() {
    return existsSync(this.folder)
  }

  /** Answers whether they were not there yet. */
  write(token: string, bytes: Buffer) {
    const path = join(this.folder, token)
    if (existsSync(path)) return false
    mkdirSync(this.folder, {recursive: true})
    // Under another name first: half a file passes for none.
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

  /** Without its bytes a file is missing, and everything else is as it was. */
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
      console.error(`A deleted file is still there: ${(error as Error).message}`)
    }
  }
}
