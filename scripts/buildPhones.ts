/**
 * Proof that the phone builds hang together: the Android and iOS scripts, which also walk a short road,
 * and both native projects of the alpha and the store variant. The store's service files are made up
 * where no setting names them. KEEP_NATIVE names a folder for whoever wants to read the projects.
 */
import {cpSync, globSync, mkdirSync, readFileSync, rmSync, statSync, writeFileSync} from 'node:fs'
import {join} from 'node:path'
import {compileScript, largestScript} from './compileScript.ts'
import {exportApp} from './exportApp.ts'
import {findNativeFaults} from './findNativeFaults.ts'
import {capture, offline, root, type Outcome} from './run.ts'

const app = join(root, 'packages/app')
const cache = join(root, '.cache')
const template = 'expo-template-bare-minimum@58.0.8'

const plistOf = (entries: Record<string, string>) =>
  `<?xml version="1.0" encoding="UTF-8"?><plist version="1.0"><dict>${Object.entries(entries)
    .map(([key, value]) => `<key>${key}</key><string>${value}</string>`)
    .join('')}</dict></plist>`

const makeUpServiceFiles = () => {
  const client = {
    api_key: [{current_key: 'made-up'}],
    client_info: {
      android_client_info: {package_name: 'com.danvik'},
      mobilesdk_app_id: '1:1:android:1',
    },
  }
  const json = join(cache, 'google-services.json')
  const plist = join(cache, 'GoogleService-Info.plist')
  const project = {project_id: 'made-up', project_number: '1'}
  writeFileSync(json, JSON.stringify({client: [client], project_info: project}))
  writeFileSync(
    plist,
    plistOf({GOOGLE_APP_ID: '1:1:ios:1', PROJECT_ID: 'made-up', REVERSED_CLIENT_ID: 'made.up'}),
  )
  return {
    // Read once somebody builds with it.
    ANDROID_UPLOAD_KEY: 'upload.properties',
    GOOGLE_SERVICES_JSON: process.env.GOOGLE_SERVICES_JSON ?? json,
    GOOGLE_SERVICES_PLIST: process.env.GOOGLE_SERVICES_PLIST ?? plist,
  }
}

const orFail = (what: string, {output, status}: Outcome) => {
  if (status !== 0) throw new Error(`${what} failed:\n${output}`)
  console.log(`ok     ${what}`)
}

/** The projects are made beside the app, from a copy, so that nobody's own are touched. */
const generateProjects = async (variant: string, packedTemplate: string, files: object) => {
  const folder = join(root, 'packages', `.native-${variant}`)
  rmSync(folder, {force: true, recursive: true})
  cpSync(app, folder, {
    filter: file => !/packages\/app\/(node_modules|android|ios|dist|\.expo)(\/|$)/.test(file),
    recursive: true,
  })
  try {
    const outcome = await capture(
      'expo',
      ['prebuild', '--no-install', '--template', packedTemplate],
      {cwd: folder, env: {CI: '1', EXPO_PUBLIC_BUILD_VARIANT: variant, ...offline, ...files}},
    )
    orFail(`native projects of ${variant}`, outcome)
    if (process.env.KEEP_NATIVE) cpSync(folder, process.env.KEEP_NATIVE, {recursive: true})
    const faults = findNativeFaults(folder)
    if (faults.length > 0) throw new Error(`The ${variant} projects:\n${faults.join('\n')}`)
  } finally {
    rmSync(folder, {force: true, recursive: true})
  }
}

/** Leaves them where e2e/phone looks for them. */
const bundleScripts = async () => {
  const scripts = join(cache, 'phones')
  await exportApp('prod', scripts, ['--platform', 'android', '--platform', 'ios', '--no-bytecode'])
  console.log('ok     Android and iOS scripts')
  for (const script of globSync('_expo/static/js/*/*.js', {cwd: scripts})) {
    const file = join(scripts, script)
    // The gallery is for developers; nobody else should download it.
    if (readFileSync(file, 'utf8').includes('There is no such story')) {
      throw new Error(`${script} holds the gallery`)
    }
    const compiled = join(cache, 'script.hbc')
    orFail(`${script}, compiled`, await compileScript(file, compiled))
    const {size} = statSync(compiled)
    if (size > largestScript) {
      throw new Error(`${script} weighs ${size} bytes; "npm run bench script" tells of its parts`)
    }
  }
  const roads = ['--test', '--test-force-exit', 'e2e/phone/*.e2e.ts']
  orFail('short roads on both', await capture('node', roads))
}

mkdirSync(cache, {recursive: true})
const files = makeUpServiceFiles()
const packing = await capture('npm', ['pack', template, '--silent', '--pack-destination', cache])
orFail('the template of the native projects', packing)
const packedTemplate = join(cache, packing.output.trim().split('\n').at(-1) ?? '')

await Promise.all([
  bundleScripts(),
  // Whoever tries the app on a phone has no files yet.
  generateProjects('alpha', packedTemplate, {}),
  generateProjects('prod', packedTemplate, files),
])
