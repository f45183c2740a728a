/**
 * Reduces the size of the bundle: leaves out unused parts of libraries, and replaces some library files with
 * shorter ones that are generated from them. Doesn't change the app's own files.
 */
const {createHash} = require('node:crypto')
const {existsSync, readFileSync} = require('node:fs')
const {dirname, join, resolve, sep} = require('node:path')
const defaultTransformer = require('@expo/metro-config/babel-transformer')

const libraries = join(__dirname, '../../../node_modules')

const createChangedError = name =>
  new Error(
    `${name} has changed since packages/app/plugins/lighterLibraries.cjs was written. Update the plugin, or remove the entry there: the app works without it, but the bundle gets larger.`,
  )

/** Library files and folders that are imported by other libraries but never used by the app. */
const unusedFiles = [
  // Session replay, other routers, and tracing of AI libraries.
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
  // Predefined layout animations.
  'react-native-reanimated/src/layoutReanimation/defaultAnimations',
  'react-native-reanimated/src/layoutReanimation/defaultTransitions',
  // Images for Sentry's feedback form. The app has its own form.
  '@sentry/react-native/dist/js/feedback/icons.js',
  // Support for CSS inside SVG images.
  'css-select',
  'css-tree',
].map(name => join(libraries, name))

const isUnused = file => unusedFiles.some(part => file === part || file.startsWith(part + sep))

/** Extracts an icon's shapes. Paths, by far the most common shape, are shortened to their `d` attribute. */
const readShapes = file => {
  const [, icon] = /const __iconData = (\{[^]*?\n\})/.exec(readFileSync(file, 'utf8')) ?? []
  if (!icon) throw createChangedError(file)
  return new Function(`return ${icon}.node`)().map(([shape, {key: _key, ...attributes}]) =>
    shape === 'path' && Object.keys(attributes).join() === 'd' ? attributes.d : [shape, attributes],
  )
}

/** All icons by name, stored as one JSON string. An icon component is created when it is first used. */
const generateIconSet = ({filename, src}) => {
  const shapesByIcon = {}
  for (const [, name, file] of src.matchAll(/default as (\w+) \} from '\.\/(.+)'/g)) {
    shapesByIcon[name] = readShapes(join(dirname(filename), file))
  }
  if (Object.keys(shapesByIcon).length === 0) return ''
  return `
    import createLucideIcon from '../createLucideIcon.mjs'
    const shapesByIcon = JSON.parse(${JSON.stringify(JSON.stringify(shapesByIcon))})
    const shapeOf = (shape, key) =>
      typeof shape === 'string' ? ['path', {d: shape, key}] : [shape[0], {...shape[1], key}]
    const icons = {}
    for (const name of Object.keys(shapesByIcon)) {
      const get = () => (icons[name] ??= createLucideIcon(name, shapesByIcon[name].map(shapeOf)))
      Object.defineProperty(exports, name, {enumerable: true, get})
    }`
}

/** Attribute names without their documentation, as a JSON string, which takes half the space. */
const generateAttributeNames = ({filename}) => {
  const attributes = Object.entries(require(filename.replace(/mjs$/, 'cjs')))
  const names = Object.fromEntries(attributes.filter(([, value]) => typeof value === 'string'))
  return `Object.assign(exports, JSON.parse(${JSON.stringify(JSON.stringify(names))}))`
}

/** Generators for the replaced files. An empty result means that the library file has changed. */
const replacements = {
  '@sentry/conventions/dist/attributes.mjs': generateAttributeNames,
  'lucide-react-native/dist/esm/icons/index.mjs': generateIconSet,
  // Disables a warning: libraries use the native animation driver, which doesn't exist in browsers.
  'react-native-web/dist/vendor/react-native/Animated/NativeAnimatedHelper.js': ({src}) => {
    const [before, after] = src.split('_warnedMissingNativeAnimated = false')
    return after && `${before}_warnedMissingNativeAnimated = true${after}`
  },
}

for (const file of [
  ...unusedFiles,
  ...Object.keys(replacements).map(name => join(libraries, name)),
]) {
  if (!existsSync(file)) throw createChangedError(file)
}

/**
 * Runs a `.built.cjs` file at build time and inlines its exports. They stay separate strings, because Hermes
 * stores a string that contains an emoji with two bytes per character.
 */
const runAtBuildTime = filename => `module.exports = ${JSON.stringify(require(filename))}`

const lockFile = join(__dirname, '../../../package-lock.json')

module.exports = {
  isUnused,

  // Invalidates Metro's cache when this file or a library changes.
  getCacheKey: options =>
    [__filename, lockFile]
      .reduce((hash, file) => hash.update(readFileSync(file)), createHash('sha1'))
      .update(defaultTransformer.getCacheKey(options))
      .digest('hex'),

  transform: file => {
    const filename = resolve(file.options.projectRoot, file.filename)
    if (filename.endsWith('.built.cjs')) {
      return defaultTransformer.transform({...file, src: runAtBuildTime(filename)})
    }
    const generate =
      filename.startsWith(libraries) && replacements[filename.slice(libraries.length + 1)]
    if (!generate) return defaultTransformer.transform(file)
    const src = generate({...file, filename})
    if (!src) throw createChangedError(filename)
    return defaultTransformer.transform({...file, src})
  },
}
