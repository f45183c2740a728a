import {createHash} from 'node:crypto'
import {isRecord} from '../checks.ts'
import {FunctionError} from '../FunctionError.ts'
import {drawPng} from '../pictures.ts'
import {repeat} from '../samples/pictures/drawing.ts'
import {readText, requirePerson} from './callable.ts'
import type {Call, Callables, Payload} from './callable.ts'

/** Fake of the AI service that suggests titles and generates images. */

const imageSize = 1024

const requireText = (payload: Payload, field: string) => {
  const words = readText(payload, field).trim()
  if (!words) throw new FunctionError('invalid-argument', 'The text is empty')
  return words
}

/** The first words, up to 40 characters. Japanese has no spaces to cut at. */
function shorten(text: string) {
  const [line = text] = text.split(/[\n.!?。！？]/).filter(part => part.trim() !== '')
  const letters = [...line.trim()]
  if (letters.length <= 40) return letters.join('')
  const start = letters.slice(0, 40).join('')
  return start.includes(' ') ? start.slice(0, start.lastIndexOf(' ')) : start.slice(0, 20)
}

/** Draws hills under a sun. The same words always give the same picture. */
function drawLandscape(words: string) {
  const hash = createHash('sha256').update(words).digest()
  const pick = (index: number, sides: number) => ((hash[index % hash.length] ?? 0) * sides) / 256
  const hue = pick(0, 360)
  const colour = (turn: number, light: number) =>
    `hsl(${Math.round(hue + turn) % 360} 62% ${light}%)`
  const hill = (index: number) => {
    const top = 470 + index * 130
    const [left, middle, right] = [1, 2, 3].map(step => top - pick(4 * index + step, 170))
    return `<path d="M0 ${left}C260 ${middle} 420 ${top + 60} 620 ${right}S900 ${middle} ${imageSize} ${left}V${imageSize}H0Z" fill="${colour(150 + index * 14, 58 - index * 11)}"/>`
  }
  const x = 220 + pick(20, 580)
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${imageSize} ${imageSize}"><defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="${colour(0, 62)}"/><stop offset=".7" stop-color="${colour(40, 86)}"/></linearGradient></defs><rect width="${imageSize}" height="${imageSize}" fill="url(#sky)"/><circle cx="${x}" cy="${230 + pick(21, 130)}" r="${80 + pick(22, 60)}" fill="#fff6d8"/>${repeat(4, hill)}</svg>`
}

const printFakeNotice = ({world}: Call, what: string) =>
  world.print(`The local back end has no AI service: ${what} was generated from the given words`)

export const suggestionCreateTypes = {
  generatedImage: async ({payload}, call) => {
    requirePerson(call)
    const request = isRecord(payload) ? payload : {}
    const isTopic = readText(request, 'type') === 'topic-image'
    const words = requireText(request, isTopic ? 'content' : 'prompt')
    const {bytes} = await drawPng(drawLandscape(words), imageSize)
    printFakeNotice(call, 'a picture')
    return [{b64_json: bytes.toString('base64'), height: imageSize, width: imageSize}]
  },

  topicTitle: (payload, call) => {
    requirePerson(call)
    const title = shorten(requireText(payload, 'content'))
    printFakeNotice(call, 'a title')
    return {title}
  },
} satisfies Callables
