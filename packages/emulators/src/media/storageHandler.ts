import {compileRules} from '../access/compileRules.ts'
import {folderAccess} from '../access/mediaAccess.ts'
import {isRecord} from '../checks.ts'
import {readJson, sendJson} from '../http.ts'
import type {Exchange, Handler} from '../http.ts'
import {NotPersistedError} from '../persistence/Journal.ts'
import {drawPng} from '../pictures.ts'
import type {World} from '../World.ts'
import {drawSampleImage} from '../samples/pictures/sampleImages.ts'
import {createUploads} from './createUploads.ts'
import {pickClientMetadata, describeFile, readMediaType, sendError} from './fileResponses.ts'
import {sendFile, sendResized} from './sendFile.ts'
import {changeFile, deleteFile, findFile} from './storedFiles.ts'

/** The image CDN uses the same paths with the prefix "/cdn". */
const objectPath = /^(\/cdn)?\/v0\/b\/([^/]+)\/o(?:\/(.*))?$/

const isFolderOpen = compileRules(folderAccess)

export function createStorageHandler(world: World): Handler {
  const {continueUpload, startUpload} = createUploads(world)

  const list = (exchange: Exchange, bucket: string, prefix: string) => {
    const names = [...world.files.values()]
      .filter(file => file.bucket === bucket && file.name.startsWith(prefix))
      .map(({name}) => name)
      .sort()
    const isDeeper = (name: string) => name.slice(prefix.length).includes('/')
    const folder = (name: string) => name.slice(0, name.indexOf('/', prefix.length) + 1)
    return sendJson(exchange, {
      items: names.filter(name => !isDeeper(name)).map(name => ({bucket, name})),
      prefixes: [...new Set(names.filter(isDeeper).map(folder))],
    })
  }

  const answer: Handler = async exchange => {
    const {path, request, response, url} = exchange
    const sample = drawSampleImage(path)
    if (sample) {
      const svg = {bytes: Buffer.from(sample), contentType: 'image/svg+xml'}
      const picture = path.endsWith('.png') ? await drawPng(sample, 1200) : svg
      response.writeHead(200, {
        'Cache-Control': 'max-age=604800',
        'Content-Type': picture.contentType,
      })
      response.end(picture.bytes)
      return true
    }
    const [, cdn, bucket, encodedName = ''] = objectPath.exec(path) ?? []
    if (!bucket) return false
    const uploadId = url.searchParams.get('upload_id')
    if (uploadId) return continueUpload(exchange, uploadId)

    const isRead = request.method === 'GET' || request.method === 'HEAD'
    const name = decodeURIComponent(encodedName)
    const file = findFile(world, bucket, name)
    const isMedia = isRead && url.searchParams.get('alt') === 'media'
    if (isMedia && file && url.searchParams.get('token') === file.token) {
      return cdn ? sendResized(exchange, file) : sendFile(exchange, file)
    }

    const token = (request.headers.authorization ?? '').replace(/^(Firebase|Bearer) /, '')
    const person = world.accounts.findPerson(token)
    if (!person || person.isAnonymous) return sendError(exchange, 403)
    const may = (operation: 'read' | 'write', target: string) =>
      isFolderOpen(world, operation, target.split('/').filter(Boolean), person)

    if (request.method === 'POST') {
      const newName = url.searchParams.get('name') ?? ''
      if (newName === '') return sendError(exchange, 400)
      const ownerId = person.userId
      const mayStore = () => {
        const existing = findFile(world, bucket, newName)
        const isOwn = !existing || existing.ownerId === ownerId
        const isOpen = !world.accounts.isSignedOut(person) && isOwn && may('write', newName)
        if (!isOpen) world.print(`Refused upload: ${ownerId}, ${newName}`)
        return isOpen
      }
      return startUpload(exchange, {bucket, mayStore, name: newName, ownerId})
    }
    if (!name && isRead) {
      const prefix = url.searchParams.get('prefix') ?? ''
      return may('read', prefix) ? list(exchange, bucket, prefix) : sendError(exchange, 403)
    }
    const isOwn = file?.ownerId === person.userId
    if (isRead && !isOwn && !may('read', name)) return sendError(exchange, 403)
    if (!file) return sendError(exchange, 404)
    if (isMedia) return sendFile(exchange, file)
    if (isRead) return sendJson(exchange, describeFile(file))
    // Users who have left a group can't delete or change the pictures that it still shows.
    if (!isOwn || !may('write', name)) return sendError(exchange, 403)
    if (request.method === 'DELETE') {
      deleteFile(world, file)
      response.writeHead(204).end()
      return true
    }
    const metadata = await readJson(request)
    if (!isRecord(metadata)) return sendError(exchange, 400)
    changeFile(world, file, {
      contentType: metadata.contentType ? readMediaType(metadata.contentType) : file.contentType,
      extra: {...file.extra, ...pickClientMetadata(metadata)},
    })
    return sendJson(exchange, describeFile(file))
  }

  return async exchange => {
    try {
      return await answer(exchange)
    } catch (error) {
      // After "unavailable", Firebase's clients would retry for minutes.
      if (error instanceof NotPersistedError) return sendError(exchange, 402)
      throw error
    }
  }
}
