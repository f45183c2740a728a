/**
 * Checks that the native builds work: bundles the Android and iOS scripts, runs a short test on them, and
 * generates the native projects of the alpha and prod variants. Uses placeholder settings for prod. Set
 * KEEP_NATIVE to a folder to keep the generated projects.
 */
import {cpSync, globSync, mkdirSync, readFileSync, rmSync, statSync, writeFileSync} from 'node:fs'
import {join} from 'node:path'
import {compileScript, maxScriptSize} from './compileScript.ts'
import {exportApp} from './exportApp.ts'
import {findNativeProblems} from './findNativeProblems.ts'
import {capture, offline, root, type Outcome} from './run.ts'

const app = join(root, 'packages/app')
const cache = join(root, '.cache')

const plistOf = (entries: Record<string, string>) =>
  `<?xml version="1.0" encoding="UTF-8"?><plist version="1.0"><dict>${Object.entries(entries)
    .map(([key, value]) => `<key>${key}</key><string>${value}</string>`)
    .join('')}</dict></plist>`

const placeholderSettings = {
  // Only read by Gradle, which doesn't run here.
  ANDROID_UPLOAD_KEY: 'upload.properties',
  EXPO_PUBLIC_APP_STORE_ID: '1',
  EXPO_PUBLIC_FACEBOOK_APP_ID: '1',
  EXPO_PUBLIC_GOOGLE_SIGN_IN_WEB_CLIENT_ID: 'made-up',
  EXPO_PUBLIC_GROUP_LINK_HOST: 'made-up.test',
  EXPO_PUBLIC_LINK_DOMAIN: 'made-up.test',
  EXPO_PUBLIC_STRIPE_CONNECT_ACCOUNT_ID: 'made-up',
  EXPO_PUBLIC_STRIPE_PUBLISHABLE_KEY: 'made-up',
  EXPO_PUBLIC_SUPPORT_EMAIL: 'support@made-up.test',
  EXPO_PUBLIC_WEB_HOST_PRODUCTION: 'app.made-up.test',
  EXPO_PUBLIC_WEBSITE: 'https://made-up.test',
}

const writePlaceholderFiles = () => {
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
    plistOf({
      BUNDLE_ID: 'com.thedanvik.Danvik',
      CLIENT_ID: 'up.made',
      GOOGLE_APP_ID: '1:1:ios:1',
      PROJECT_ID: 'made-up',
      REVERSED_CLIENT_ID: 'made.up',
    }),
  )
  return {
    GOOGLE_SERVICES_JSON: process.env.GOOGLE_SERVICES_JSON ?? json,
    GOOGLE_SERVICES_PLIST: process.env.GOOGLE_SERVICES_PLIST ?? plist,
  }
}

const assertSuccess = (what: string, {output, status}: Outcome) => {
  if (status !== 0) throw new Error(`${what} failed:\n${output}`)
  console.log(`ok     ${what}`)
}

/** Generates the native projects in a copy of the app's folder, so that existing ones aren't changed. */
const generateProjects = async (variant: string, files: object) => {
  const folder = join(root, 'packages', `.native-${variant}`)
  rmSync(folder, {force: true, recursive: true})
  cpSync(app, folder, {
    filter: file => !/packages\/app\/(node_modules|android|ios|dist|\.expo)(\/|$)/.test(file),
    recursive: true,
  })
  try {
    const outcome = await capture('expo', ['prebuild', '--no-install'], {
      cwd: folder,
      env: {CI: '1', EXPO_PUBLIC_BUILD_VARIANT: variant, ...offline, ...files},
    })
    assertSuccess(`native projects of ${variant}`, outcome)
    if (process.env.KEEP_NATIVE) cpSync(folder, process.env.KEEP_NATIVE, {recursive: true})
    const faults = findNativeProblems(folder)
    if (faults.length > 0)
      throw new Error(`Problems in the native projects of ${variant}:\n${faults.join('\n')}`)
  } finally {
    rmSync(folder, {force: true, recursive: true})
  }
}

/** Bundles both scripts to the folder where the tests in e2e/phone look for them. */
const bundleScripts = async () => {
  const scripts = join(cache, 'phones')
  await exportApp('prod', scripts, ['--platform', 'android', '--platform', 'ios', '--no-bytecode'])
  console.log('ok     Android and iOS scripts')
  for (const script of globSync('_expo/static/js/*/*.js', {cwd: scripts})) {
    const file = join(scripts, script)
    // The gallery is only for developers and must not be in a store build.
    if (readFileSync(file, 'utf8').includes('There is no such story')) {
      throw new Error(`${script} contains the gallery`)
    }
    const compiled = join(cache, 'script.hbc')
    assertSuccess(`${script} compiled`, await compileScript(file, compiled))
    const {size} = statSync(compiled)
    if (size > maxScriptSize) {
      throw new Error(
        `${script} has ${size} bytes, more than allowed. Run "npm run bench script" to see its largest parts.`,
      )
    }
  }
  const testArguments = ['--test', '--test-force-exit', 'e2e/phone/*.e2e.ts']
  assertSuccess('phone tests on both', await capture('node', testArguments))
}

mkdirSync(cache, {recursive: true})
const files = writePlaceholderFiles()

await Promise.all([
  bundleScripts(),
  // The alpha variant must build without service files.
  generateProjects('alpha', {}),
  generateProjects('prod', {...placeholderSettings, ...files}),
])
