import {globSync, readFileSync} from 'node:fs'
import {join} from 'node:path'
import {libraries, type Platform} from './libraries.ts'

export type ExpoObject = {functions: Map<string, 'async' | 'sync'>; values: string[]}
type ExpoView = {events: string[]; props: string[]}
export type ExpoModule = ExpoObject & {
  classes: Map<string, ExpoObject>
  views: Map<string, ExpoView>
}

const endOfBlock = (text: string, start: number) => {
  let depth = 0
  for (let index = text.indexOf('{', start); index >= 0 && index < text.length; index++) {
    if (text[index] === '{') depth++
    if (text[index] === '}' && --depth === 0) return index
  }
  return start
}

const newObject = (): ExpoObject => ({functions: new Map(), values: []})

const declaration = new RegExp(
  [
    /\b(?<section>Class|View)(?:<\w+>)?\((?:"(?<title>\w+)",? ?)?(?:(?<type>\w+)(?:::class|\.self))?\)/,
    /\b(?<async>Async)?(?:Static)?(?:Async)?Function(?:<[^(]*>)?\(\s*"(?<method>\w+)"/,
    /\b(?:Property|Constant)(?:<[^(]*>)?\(\s*"(?<value>\w+)"/,
    /\bProp(?:<[^(]*>)?\(\s*"(?<prop>\w+)"/,
    /\bEvents\((?<events>[^)]*)\)/,
    /@JS\s+(?:@\w+(?:\([^)]*\))?\s+)*(?<suspend>suspend )?(?:public )?(?:fun|func) (?<plain>\w+)/,
    /@JS\s+(?:@[\w:]+(?:\([^)]*\))?\s+)*(?:val|var|let) (?<constant>\w+)/,
  ]
    .map(part => part.source)
    .join('|'),
  'g',
)

const readExpoModule = (text: string): ExpoModule => {
  const module = {...newObject(), classes: new Map(), views: new Map()}
  let section: {end: number; object: ExpoObject; view?: ExpoView} = {end: Infinity, object: module}
  for (const {groups = {}, index} of text.matchAll(declaration)) {
    if (index > section.end) section = {end: Infinity, object: module}
    const {object, view} = section
    if (groups.section) {
      const name = groups.title ?? groups.type ?? ''
      const end = endOfBlock(text, index)
      if (groups.section === 'Class') {
        section = {end, object: newObject()}
        module.classes.set(name, section.object)
      } else {
        section = {end, object: newObject(), view: {events: [], props: []}}
        module.views.set(name, section.view)
      }
    }
    if (groups.method) object.functions.set(groups.method, groups.async ? 'async' : 'sync')
    if (groups.plain) object.functions.set(groups.plain, groups.suspend ? 'async' : 'sync')
    const value = groups.value ?? groups.constant
    if (value) object.values.push(value)
    if (groups.prop) view?.props.push(groups.prop)
    if (groups.events) view?.events.push(...groups.events.matchAll(/"(\w+)"/g).map(([, n]) => n!))
  }
  return module
}

/** Reads modules that use Expo's module API, from their Kotlin or Swift code. */
export const readExpoModules = (platform: Platform) => {
  const modules = new Map<string, ExpoModule>()
  const [folder, ending] = platform === 'android' ? ['android/src/main', 'kt'] : ['ios', 'swift']
  const files = globSync(
    ['expo*', '@expo/*'].map(name => `${name}/${folder}/**/*.${ending}`),
    {cwd: libraries},
  )
  for (const file of files) {
    const text = readFileSync(join(libraries, file), 'utf8')
    if (!/ModuleDefinition|ExpoModule/.test(text)) continue
    const [, literal, constant] = /(?:\bName|@ExpoModule)\((?:"(\w+)"|(\w+))\)/.exec(text) ?? []
    const name = literal ?? new RegExp(`${constant}\\b.*= "(\\w+)"`).exec(text)?.[1]
    if (name) modules.set(name, readExpoModule(text))
  }
  return modules
}
