import {newId} from '../ids.ts'
import type {StoredFile, World} from '../World.ts'

export type NewFile = Pick<StoredFile, 'bucket' | 'bytes' | 'contentType' | 'name' | 'ownerId'> & {
  extra?: StoredFile['extra']
}

export const findFile = (world: World, bucket: string, name: string) =>
  world.files.get(`${bucket}/${name}`)

export function storeFile(world: World, {extra = {}, ...content}: NewFile): StoredFile {
  const now = Date.now()
  const file: StoredFile = {...content, created: now, extra, token: newId(32), updated: now}
  world.files.set(`${file.bucket}/${file.name}`, file)
  return file
}

export function deleteFile(world: World, {bucket, name}: Pick<StoredFile, 'bucket' | 'name'>) {
  world.files.delete(`${bucket}/${name}`)
}

export const changeFile = (
  world: World,
  {bucket, name}: Pick<StoredFile, 'bucket' | 'name'>,
  fields: Partial<StoredFile>,
) => world.files.change(`${bucket}/${name}`, {...fields, updated: Date.now()})

/** URL that lets anybody download the file. */
export const downloadUrl = (world: World, {bucket, name, token}: StoredFile) =>
  `${world.storageOrigin}/v0/b/${bucket}/o/${encodeURIComponent(name)}?alt=media&token=${token}`
