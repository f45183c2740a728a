import {sendPage} from '../http.ts'
import type {Handler} from '../http.ts'
import type {World} from '../World.ts'
import {groupPicturePaths} from '../samples/pictures/sampleImages.ts'

const folder = '/sample-pages/'

/** Sample pages, the only ones that the local back end can preview. */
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

type SamplePage = keyof typeof pages

/** Forms reject hosts without a dot, so this uses 127.0.0.1 instead of localhost. */
export const samplePageAddress = ({storageOrigin}: World, name: SamplePage) =>
  storageOrigin.replace('//localhost:', '//127.0.0.1:') + folder + name

const findPage = (path: string) =>
  Object.entries(pages).find(([name]) => path === folder + name)?.[1]

/** Returns a preview of a web page, or null if the page is unknown. */
export function describeLink({storageOrigin}: World, url: string) {
  const page = URL.canParse(url) ? findPage(new URL(url).pathname) : undefined
  if (!page) return null
  const {description, picture, title} = page
  return {description, imageUrl: storageOrigin + picture, title, url}
}

export const answerSamplePages: Handler = exchange => {
  const page = findPage(exchange.path)
  return page ? sendPage(exchange, `${page.title}. ${page.description}`) : false
}
