/**
 * Prints what a script engine can do by itself, an object a line. When React Native takes another
 * engine, that one's program writes the list anew: hermes -O listNames.js > engineNames.txt
 */
const list = (path, object) => print([path, ...Reflect.ownKeys(object).map(String)].join(' '))

// Some are the program's own.
const isOnPhones = name => /^[A-Z]/.test(name) && !/^(Hermes|Quit|Text|Timeout)/.test(name)

const names = Object.getOwnPropertyNames(globalThis).filter(isOnPhones).sort()
const objects = names.map(name => [name, globalThis[name]])
objects.push(['TypedArray', Object.getPrototypeOf(Int8Array)])
for (const [name, object] of objects) {
  if (typeof object === 'number') continue
  list(name, object)
  if (object.prototype) list(`${name}.prototype`, object.prototype)
}
