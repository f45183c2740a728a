/**
 * Libraries bring much that no line of ours uses. Here some of their files are written anew, from the
 * library itself, with what the app reads of them.
 */
const {createHash} = require('node:crypto')
const {readFileSync} = require('node:fs')
const {dirname, join, resolve} = require('node:path')
const usual = require('@expo/metro-config/babel-transformer')

/** Most shapes are paths, of which the text is enough. */
const outlineOf = file => {
  const [, icon] = /const __iconData = (\{[^]*?\n\})/.exec(readFileSync(file, 'utf8'))
  return new Function(`return ${icon}.node`)().map(([shape, {key: _key, ...attributes}]) =>
    shape === 'path' && Object.keys(attributes).join() === 'd' ? attributes.d : [shape, attributes],
  )
}

/** All icons by name: their outlines are one text, from which an icon is made when it is first shown. */
const iconSet = ({filename, src}) => {
  const outlines = {}
  for (const [, name, file] of src.matchAll(/default as (\w+) \} from '\.\/(.+)'/g)) {
    outlines[name] = outlineOf(join(dirname(filename), file))
  }
  if (Object.keys(outlines).length === 0) throw new Error(`No icons found in ${filename}`)
  return `
    import createLucideIcon from '../createLucideIcon.mjs'
    const outlines = JSON.parse(${JSON.stringify(JSON.stringify(outlines))})
    const shapeOf = (shape, key) =>
      typeof shape === 'string' ? ['path', {d: shape, key}] : [shape[0], {...shape[1], key}]
    const icons = {}
    for (const name of Object.keys(outlines)) {
      const get = () => (icons[name] ??= createLucideIcon(name, outlines[name].map(shapeOf)))
      Object.defineProperty(exports, name, {enumerable: true, get})
    }`
}

/** The names of what is measured, without their descriptions. */
const attributeNames = ({filename}) =>
  Object.entries(require(filename.replace(/mjs$/, 'cjs')))
    .filter(([, value]) => typeof value === 'string')
    .map(([name, value]) => `export const ${name} = ${JSON.stringify(value)}`)
    .join('\n')

/**
 * Every row of a list is measured, by two walks up the whole page. Its place in its parent says the
 * same, and what the measures change is then drawn once for all.
 */
const measuredInParent = ({src}) =>
  src.replace('UIManager.measure(node,', 'measure(node,').concat(`
    let waiting = []
    const measure = (node, callback) => {
      if (waiting.length === 0) setTimeout(measureAll)
      waiting.push([node, callback])
    }
    const measureAll = () => {
      const measures = waiting.map(([node, callback]) => {
        const parent = node.offsetParent
        if (!parent || parent !== node.parentNode) return () => UIManager.measure(node, callback)
        const x = node.offsetLeft + parent.clientLeft - parent.scrollLeft
        const y = node.offsetTop + parent.clientTop - parent.scrollTop
        const {offsetHeight, offsetWidth} = node
        return () => callback(x, y, offsetWidth, offsetHeight)
      })
      waiting = []
      for (const tell of measures) tell()
    }`)

const rewritten = {
  '@sentry/conventions/dist/attributes.mjs': attributeNames,
  'lucide-react-native/dist/esm/icons/index.mjs': iconSet,
  'react-native-web/dist/modules/useElementLayout/index.js': measuredInParent,
  // Libraries animate on a thread that browsers don't have, and every visitor would be warned of it.
  'react-native-web/dist/vendor/react-native/Animated/NativeAnimatedHelper.js': ({src}) =>
    src.replace('_warnedMissingNativeAnimated = false', '_warnedMissingNativeAnimated = true'),
  // Our forms have texts of their own for what is wrong.
  'zod/v4/locales/index.js': () => `export {default as en} from './en.js'`,
}

/**
 * Runs a file of ours that works a library's lists out, and leaves what it answers. Each of its texts
 * stands alone: on phones a single emoji in a text doubles the room that all its letters take.
 */
const builtAlready = filename => `module.exports = ${JSON.stringify(require(filename))}`

const lockFile = join(__dirname, '../../../package-lock.json')

module.exports = {
  // What is written here must not come out of an earlier build's cache, nor out of an earlier library.
  getCacheKey: options =>
    [__filename, lockFile]
      .reduce((hash, file) => hash.update(readFileSync(file)), createHash('sha1'))
      .update(usual.getCacheKey(options))
      .digest('hex'),

  transform: file => {
    const filename = resolve(file.options.projectRoot, file.filename)
    if (filename.endsWith('.built.cjs')) {
      return usual.transform({...file, src: builtAlready(filename)})
    }
    const [, write] =
      Object.entries(rewritten).find(([name]) => filename.endsWith(`/node_modules/${name}`)) ?? []
    return usual.transform(write ? {...file, src: write({...file, filename})} : file)
  },
}
