import type {Handler} from '../http.ts'
import {sendPage} from '../http.ts'
import type {World} from '../World.ts'
import {groupPicturePaths} from '../world/sampleImages.ts'
import type {Message} from './threads.ts'

const folder = '/sample-pages/'

/** The only pages that the local back end reads are the ones it serves. */
const pages = {
  'harbour-runners': {
    description: 'Eight kilometres along the water, with a lighthouse half way.',
    picture: groupPicturePaths('harbour').heroImageUrl,
    title: 'Harbour Runners: our routes',
  },
  'tomato-seeds': {
    description: 'Which sorts like a wet summer, and when to sow them.',
    picture: groupPicturePaths('garden').heroImageUrl,
    title: 'Tomato seeds to share',
  },
} as const

export type SamplePage = keyof typeof pages

export const samplePageAddress = (world: World, name: SamplePage) =>
  world.storageOrigin + folder + name

const findPage = (path: string) =>
  Object.entries(pages).find(([name]) => path === folder + name)?.[1]

/** Tells of the first page that a message leads to. */
export function previewLink(
  {database, storageOrigin}: World,
  threadId: string,
  messageId: string,
  {content = ''}: Message,
) {
  const url = content.match(/https?:\/\/[^\s]+/)?.[0] ?? ''
  const page = URL.canParse(url) ? findPage(new URL(url).pathname) : undefined
  if (!page) return
  const {description, picture, title} = page
  const preview = {
    createdAt: Date.now(),
    description,
    imageHeight: 800,
    imageUrl: storageOrigin + picture,
    imageWidth: 800,
    title,
    url,
  }
  database.write({[`chatLinkPreviews/${threadId}/${messageId}`]: preview})
}

export const answerSamplePages: Handler = exchange => {
  const page = findPage(exchange.path)
  return page ? sendPage(exchange, `${page.title}. ${page.description}`) : false
}
