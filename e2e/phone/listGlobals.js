/**
 * Prints the globals and methods of a JavaScript engine, one object per line. Run it again when React Native
 * changes its engine: hermes -O listGlobals.js > hermesGlobals.txt
 */
const list = (path, object) => print([path, ...Reflect.ownKeys(object).map(String)].join(' '))

// Excludes globals that only exist in the command line program.
const isOnPhones = name => /^[A-Z]/.test(name) && !/^(Hermes|Quit|Text|Timeout)/.test(name)

const names = Object.getOwnPropertyNames(globalThis).filter(isOnPhones).sort()
const objects = names.map(name => [name, globalThis[name]])
objects.push(['TypedArray', Object.getPrototypeOf(Int8Array)])
for (const [name, object] of objects) {
  if (typeof object === 'number') continue
  list(name, object)
  if (object.prototype) list(`${name}.prototype`, object.prototype)
}
