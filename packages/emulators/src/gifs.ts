import {type Exchange, type Handler, sendJson} from './http.ts'
import {drawGif, type Picture} from './pictures.ts'
import type {World} from './World.ts'

type Gif = {color: string; id: string; tags: string; text: string}

const texts: Readonly<Record<string, string>> = {
  Bravo: 'well done applause win',
  Coffee: 'drink break morning',
  Good_night: 'sleep bye',
  Hello: 'hi hey wave',
  Hooray: 'party happy celebrate',
  No: 'nope never',
  Oh: 'surprise wow',
  Rain: 'weather wet umbrella',
  Run: 'running race fast',
  Thanks: 'thank you',
  Yes: 'yeah ok agree',
}
const colors = ['#6a3df0', '#e0457b', '#0f9d77']

const gifs: readonly Gif[] = colors.flatMap((color, round) =>
  Object.entries(texts).map(([name, tags]) => {
    const text = name.replace('_', ' ')
    return {color, id: `${name}-${round}`, tags: `${text} ${tags}`.toLowerCase(), text}
  }),
)

const draw = ({color, text}: Gif, step: number) => {
  const y = 112 - 26 * Math.abs(Math.sin((step * Math.PI) / 8))
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 200"><rect width="300" height="200" fill="${color}"/><ellipse cx="150" cy="150" rx="${70 + y / 3}" ry="8" fill="#0003"/><text x="150" y="${y}" fill="#fff" font-family="sans-serif" font-size="46" font-weight="bold" text-anchor="middle">${text}</text></svg>`
}

const readCount = (url: URL, name: string, fallback: number) =>
  Math.max(0, Number.parseInt(url.searchParams.get(name) ?? '', 10) || fallback)

const find = ({storageOrigin}: World, {path, url}: Exchange) => {
  const wanted = (url.searchParams.get('q') ?? '').toLowerCase().trim()
  const offset = readCount(url, 'offset', 0)
  return gifs
    .filter(({tags}) => path.endsWith('trending') || tags.includes(wanted))
    .slice(offset, offset + readCount(url, 'limit', 25))
    .map(({id, text}) => {
      // Starts with the storage origin, which is updated in stored records when the port changes.
      const address = `${storageOrigin}/gifs/${id}.gif`
      return {
        id,
        images: {
          fixed_height_small: {height: '100', url: address, width: '150'},
          original: {height: '200', url: address, width: '300'},
        },
        title: text,
      }
    })
}

/** A fake of the GIF search service, with a few generated GIFs. */
export const createGifHandler = (world: World): Handler => {
  const drawn = new Map<string, Promise<Picture>>()
  return async exchange => {
    const {path, response} = exchange
    if (/^\/v1\/gifs\/(search|trending)$/.test(path)) {
      return sendJson(exchange, {data: find(world, exchange)})
    }
    const gif = gifs.find(({id}) => path === `/gifs/${id}.gif`)
    if (!gif) return false
    const picture = drawn.get(gif.id) ?? drawGif([0, 1, 2, 3, 4, 5, 6, 7].map(s => draw(gif, s)))
    drawn.set(gif.id, picture)
    const {bytes, contentType} = await picture
    response.writeHead(200, {'Cache-Control': 'max-age=86400', 'Content-Type': contentType})
    response.end(bytes)
    return true
  }
}
