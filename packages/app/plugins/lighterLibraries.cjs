/**
 * Libraries bring much that no line of ours uses. Here some of their parts are left out, and some of
 * their files are written anew, from the library itself, with what the app reads of them. Files of our
 * own are never touched.
 */
const {createHash} = require('node:crypto')
const {existsSync, readFileSync} = require('node:fs')
const {dirname, join, resolve, sep} = require('node:path')
const usual = require('@expo/metro-config/babel-transformer')

const libraries = join(__dirname, '../../../node_modules')

const changed = name =>
  new Error(
    `${name} is not what it was when its library was made lighter. Look where its contents went and say so in packages/app/plugins/lighterLibraries.cjs, or take its line out there: the app works without, with a longer script.`,
  )

/** Files and folders that other libraries load and the app never uses. */
const unused = [
  // Replays of sessions, other routers, and reports on other people's language models.
  '@sentry/feedback',
  '@sentry/replay',
  '@sentry/replay-canvas',
  ...['.compat', '', 'v3', 'v6', 'v7'].map(
    version => `@sentry/react/build/esm/reactrouter${version}.js`,
  ),
  ...['ai', 'anthropic-ai', 'google-genai', 'langchain', 'langgraph', 'openai'].map(
    vendor => `@sentry/core/build/esm/tracing/${vendor}`,
  ),
  '@sentry/core/build/esm/tracing/vercel-ai',
  '@sentry/core/build/esm/tracing/workers-ai',
  // Ready-made ways to appear and to change places.
  'react-native-reanimated/src/layoutReanimation/defaultAnimations',
  'react-native-reanimated/src/layoutReanimation/defaultTransitions',
  // The error reports' own form for feedback has pictures; the app has a form of its own.
  '@sentry/react-native/dist/js/feedback/icons.js',
  // Style sheets inside of pictures.
  'css-select',
  'css-tree',
].map(name => join(libraries, name))

const isUnused = file => unused.some(part => file === part || file.startsWith(part + sep))

/** Most shapes are paths, of which the text is enough. */
const outlineOf = file => {
  const [, icon] = /const __iconData = (\{[^]*?\n\})/.exec(readFileSync(file, 'utf8')) ?? []
  if (!icon) throw changed(file)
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
  if (Object.keys(outlines).length === 0) return ''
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

/** The names of what is measured, without their descriptions, as one text: so they take half the room. */
const attributeNames = ({filename}) => {
  const attributes = Object.entries(require(filename.replace(/mjs$/, 'cjs')))
  const names = Object.fromEntries(attributes.filter(([, value]) => typeof value === 'string'))
  return `Object.assign(exports, JSON.parse(${JSON.stringify(JSON.stringify(names))}))`
}

/** Their new texts; an empty one says that the file is no longer what it was. */
const rewritten = {
  '@sentry/conventions/dist/attributes.mjs': attributeNames,
  'lucide-react-native/dist/esm/icons/index.mjs': iconSet,
  // Libraries animate on a thread that browsers don't have, and every visitor would be warned of it.
  'react-native-web/dist/vendor/react-native/Animated/NativeAnimatedHelper.js': ({src}) => {
    const [before, after] = src.split('_warnedMissingNativeAnimated = false')
    return after && `${before}_warnedMissingNativeAnimated = true${after}`
  },
}

for (const file of [...unused, ...Object.keys(rewritten).map(name => join(libraries, name))]) {
  if (!existsSync(file)) throw changed(file)
}

/**
 * Runs a file of ours that works a library's lists out, and leaves what it answers. Each of its texts
 * stands alone: on phones a single emoji in a text doubles the room that all its letters take.
 */
const builtAlready = filename => `module.exports = ${JSON.stringify(require(filename))}`

const lockFile = join(__dirname, '../../../package-lock.json')

module.exports = {
  isUnused,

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
    const write = filename.startsWith(libraries) && rewritten[filename.slice(libraries.length + 1)]
    if (!write) return usual.transform(file)
    const src = write({...file, filename})
    if (!src) throw changed(filename)
    return usual.transform({...file, src})
  },
}
